/** What a search looks for, and so what a page of goods belongs to. Addresses write it as a text. */
export const SearchPageType = {
  community: 1,
  goods: 2,
  /** Within a store: by a word, and all that it sells. */
  storeWord: 3,
  storeGoods: 4,
  /** Of one purchase of a neighbourhood. */
  groupGoods: 5,
  promotion: 6,
  activity: 7,
  category: 8,
  /** All goods that the retailer has put into one block of a page. */
  module: 9,
  /** Purchases of neighbourhoods: the goods of one, and all. */
  groupWord: 10,
  groups: 11,
  points: 18,
} as const

/** Each remembers its own words. */
export const historyTypes = { goods: 0, points: 2, store: 3, community: 4, promotions: 5 } as const
export const suggestTypes = { goods: 0, points: 2 } as const

/** Ways to sort goods. By sales: the menu of a search says `mostSold`, all other lists `bySales`. */
export const goodsSorts = {
  usual: '10',
  cheapest: '13',
  dearest: '14',
  bySales: '15',
  mostSold: 'volume4sale_desc',
  // Of what makers may recommend, also by what it brings them:
  newest: '29',
  leastIncome: 'commission_price_asc',
  mostIncome: 'commission_price_desc',
} as const

export const storeSorts = {
  /** The nearest first: the app of a single store opens with it. */
  usual: '10',
  /** In the blocks of pages. */
  recommended: 'interation',
  mostSold: 'volume4sale_desc',
  /** Those that the shopper may stand in, to scan their goods. */
  around: '20',
  /** One alone, for its ratings. */
  rated: '27',
} as const

/** Of neighbours' purchases. */
export const groupSorts = { hottest: 0, newest: 1 } as const

/** Where goods are recommended: beside a product, in the cart or a group, after an order. */
export const recommendScenes = { product: 1, cart: 2, order: 3 } as const

/** Where adverts stand. */
export const adSpaces = {
  /** The greeting of the home page; with an `id`, that block of a page. */
  home: 204,
  memberCentre: 301,
  /** By its `categoryId`. */
  category: 401,
  paid: 508,
  wallet: 509,
  coupons: 510,
  points: 511,
} as const
export const adStyles = { high: 501, low: 502 } as const

export const hotWordLinks = { keyword: 1, address: 2 } as const
export const hotLabels = { hot: 1, new: 2 } as const

/** How good a store is beside others. */
export const rateFlags = { low: 0, middling: 1, high: 2 } as const
