/** Kinds of searches, and of pages that list goods. In the url of a page, the number is a text. */
export const SearchPageType = {
  community: 1,
  goods: 2,
  /** Search for a word in one store. */
  storeWord: 3,
  storeGoods: 4,
  /** Goods of one neighbours' purchase. */
  groupGoods: 5,
  promotion: 6,
  activity: 7,
  category: 8,
  /** All goods that the retailer has put into one block of a page. */
  module: 9,
  /** Search for a word in one neighbours' purchase. */
  groupWord: 10,
  /** Search for neighbours' purchases. */
  groups: 11,
  points: 18,
} as const

/** Search histories. Each keeps its own list of searched words. */
export const searchHistoryTypes = { goods: 0, points: 2, store: 3, community: 4, promotions: 5 } as const
export const suggestTypes = { goods: 0, points: 2 } as const

/**
 * Sort orders for lists of goods. There are two codes for sales: the menus of searches and of neighbours' purchases use
 * `mostSold`, all other lists use `bySales`.
 */
export const goodsSorts = {
  usual: '10',
  cheapest: '13',
  dearest: '14',
  bySales: '15',
  mostSold: 'volume4sale_desc',
  // This and the next two sort orders are for goods that makers may recommend. `leastIncome` and `mostIncome` sort by
  // the maker's income.
  newest: '29',
  leastIncome: 'commission_price_asc',
  mostIncome: 'commission_price_desc',
} as const

export const storeSorts = {
  /** The nearest store first. The app of a single store opens with this store. */
  usual: '10',
  /** Sort order of the stores in blocks of retailer-made pages. */
  recommended: 'interation',
  mostSold: 'volume4sale_desc',
  /** Only stores that are so near that the shopper may be inside and scan goods. */
  around: '20',
  /** Used to request the rating of one store, not to sort a list. */
  rated: '27',
} as const

export const neighbourPurchaseSorts = { hottest: 0, newest: 1 } as const

/** Places where goods are recommended: next to a product, in the cart or a group purchase, after an order. */
export const recommendScenes = { product: 1, cart: 2, order: 3 } as const

export const adSpaces = {
  /**
   * Popup on the home page. If the request has an `id`, the service returns the adverts for the block with this `adId`
   * instead.
   */
  home: 204,
  memberCentre: 301,
  /** Adverts of a category, which needs a `categoryId`. */
  category: 401,
  paid: 508,
  wallet: 509,
  coupons: 510,
  points: 511,
} as const
export const adStyles = { high: 501, low: 502 } as const

export const hotWordLinks = { keyword: 1, address: 2 } as const
export const hotLabels = { hot: 1, new: 2 } as const

/** Rating of a store compared with other stores. */
export const storeRatingLevels = { low: 0, middling: 1, high: 2 } as const
