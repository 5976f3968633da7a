import { table } from '../tools/table'

/** Mode of the app. 1: it shows the whole mall. 2: it is the shop of a single store, which the shopper chooses. */
export const shopModes = table('shop-mode', () => [{ domainMode: 1 }])

export const isSingleStoreMode = () => shopModes[0].domainMode === 2
