import { table } from '../tools/table'

/** 1: the app shows the whole mall. 2: the app is the shop of a single store, which the shopper chooses. */
export const shopModes = table('shop-mode', () => [{ domainMode: 1 }])

export const isSingleStoreMode = () => shopModes[0].domainMode === 2
