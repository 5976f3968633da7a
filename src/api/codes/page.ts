/** The pages that the retailer lays out, by the `type` that they are asked for, and the blocks that each page looks for. */
export const CmsPageType = {
  /** All blocks are drawn, in their order. */
  home: 1,
  /** Each store's own, in a mall, too. In the app of a single store it is the home page. */
  storeHome: 11,
  marketing: 2,
  campaign: 12,
  pointsMall: 3,
  article: 8,
  /** "我的". */
  mine: 26,
  /** The picture that the app starts with: `templateVariable.data.imgSrc` of the first block. */
  splash: 21,
  /** "nav-bottom" and "plat-index", the head of the home page. */
  tabBar: 22,
  /** "store-head-plat" and "store-footer-plat", the tab bar of a store, and of the whole app of a single one. */
  storeBars: 27,
  /** "platform-search" and "platform-category". In the app of a single store `storeCategories` takes its place. */
  categories: 23,
  storeCategories: 28,
  /** "product-info" and "product-nav-bottom", the buttons to buy; "product-comment" and its like. */
  product: 24,
  /** "cart-nav-bottom", "shopping-cart-nav-bar", "unsettled", "goods-recommend-pay-cart". */
  cart: 25,
  /** What stands beneath the end of an order: "goods-recommend-pay-cart", "pay-success", "big-wheel". */
  results: 29,
  /** "hermes-nav", and "hermes-collage", "hermes-bargain", "hermes-seckill" or "hermes-trial". */
  groupBuy: 50,
  bargain: 51,
  seckill: 52,
  trial: 53,
} as const

/** What a `CmsLink` leads to, and where it says which. */
export const linkTypes = {
  /** A web page, or "/pages/activity/…" for a game: `data`. */
  address: 1,
  /** `ref[0].mpId`. */
  product: 2,
  /** A search for `data`. */
  keyword: 3,
  /** A page of the app by its label, which stands in `src/router/cms-named-pages.ts`: `data`. */
  namedPage: 4,
  /** `ref[0].id`. */
  category: 5,
  /** A page that the retailer lays out: `ref[0]` with its `id`, and as `type` its `CmsPageType`. */
  content: 6,
} as const
