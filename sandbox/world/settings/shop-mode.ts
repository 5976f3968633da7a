import { table } from '../tools/table'

/** 1 the whole mall; 2 the app is the shop of one store, which the shopper chooses. */
export const shopModes = table('shop-mode', () => [{ domainMode: 1 }])

export const isSingleStore = () => shopModes[0].domainMode === 2
