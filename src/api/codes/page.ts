/**
 * Types of pages that the retailer designs. The comments name the blocks that the app looks for on each page, by their
 * `templateCode`.
 */
export const CmsPageType = {
  /** Home page. The app shows all blocks in their order. */
  home: 1,
  /** Home page of one store. In the app of a single store, it is the home page of the app. */
  storeHome: 11,
  marketing: 2,
  campaign: 12,
  pointsMall: 3,
  article: 8,
  /** Page "我的", with the member's own orders, coupons and settings. */
  mine: 26,
  /** Picture that is shown while the app starts: `templateVariable.data.imgSrc` of the first block. */
  splash: 21,
  /** Tab bar and top of the home page: "nav-bottom" and "plat-index". */
  tabBar: 22,
  /**
   * Top and tab bar of a store's page: "store-head-plat" and "store-footer-plat". The app of a single store also finds
   * its own bars here: "plat-index" and "store-footer".
   */
  storeBars: 27,
  /**
   * Categories: "platform-search" and "platform-category". The app of a single store uses `storeCategories` instead.
   */
  categories: 23,
  storeCategories: 28,
  /**
   * Product page: "product-info", "product-nav-bottom" with the buttons to buy, "product-comment" and similar blocks.
   */
  product: 24,
  /** Cart: "cart-nav-bottom", "shopping-cart-nav-bar", "unsettled" and "goods-recommend-pay-cart". */
  cart: 25,
  /**
   * Result of a payment: "pay-success" with the result itself, "advertising-swiper-disabled", "big-wheel" and
   * "goods-recommend-pay-cart". Results of other actions, such as a cancelled order, show only the last of these
   * blocks.
   */
  results: 29,
  /** Group buying: "hermes-collage". */
  groupBuy: 50,
  /** Bargains, where friends lower the price: "hermes-bargain". */
  bargain: 51,
  /** Flash sales: "hermes-seckill". */
  seckill: 52,
  /** Product trials: "hermes-trial" and "hermes-trial-footer". */
  trial: 53,
} as const

/** Kinds of targets of a `CmsLink`. The comments name the field that identifies the target. */
export const linkTypes = {
  /**
   * A web page, a lottery such as "/pages/activity/golden-eggs?hermesId=5", or a mini-game such as
   * "/pages/orchard/game". `data` is the address.
   */
  address: 1,
  /** A product. `ref[0].mpId` is its id. */
  product: 2,
  /** A search. `data` is the search word. */
  keyword: 3,
  /** A page of the app. `data` is its label in `src/router/cms-named-pages.ts`. */
  namedPage: 4,
  /** A category. `ref[0].id` is its id. */
  category: 5,
  /**
   * A page that the retailer has designed. `ref[0].id` is its id, and `ref[0].type` its `CmsPageType`: `article`,
   * `marketing` or `campaign`.
   */
  content: 6,
} as const
