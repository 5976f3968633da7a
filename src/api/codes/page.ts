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
  /** Tab bar and top of the home page, in the blocks "nav-bottom" and "plat-index". */
  tabBar: 22,
  /**
   * Top and tab bar of a store's page, in the blocks "store-head-plat" and "store-footer-plat". The app of a single
   * store also finds its own bars here, in "plat-index" and "store-footer".
   */
  storeBars: 27,
  /**
   * Page of the categories, with the blocks "platform-search" and "platform-category". The app of a single store uses
   * `storeCategories` instead.
   */
  categories: 23,
  storeCategories: 28,
  /**
   * Product page, with the block "product-info", "product-nav-bottom" for the buttons to buy, "product-comment" and
   * similar blocks.
   */
  product: 24,
  /** Cart, with the blocks "cart-nav-bottom", "shopping-cart-nav-bar", "unsettled" and "goods-recommend-pay-cart". */
  cart: 25,
  /**
   * Page after a payment, with the blocks "pay-success" for the result itself, "advertising-swiper-disabled",
   * "big-wheel" and "goods-recommend-pay-cart". The results of other actions, such as a cancelled order, show only the
   * last of these blocks.
   */
  results: 29,
  /** Page of group purchases, with the block "hermes-collage". */
  groupBuy: 50,
  /** Page of bargains, where friends lower the price, with the block "hermes-bargain". */
  bargain: 51,
  /** Page of flash sales, with the block "hermes-seckill". */
  seckill: 52,
  /** Page of product trials, with the blocks "hermes-trial" and "hermes-trial-footer". */
  trial: 53,
} as const

/** Kinds of targets of a `CmsLink`. The comments name the field that identifies the target. */
export const linkTypes = {
  /**
   * A web page, a lottery such as "/pages/activity/golden-eggs?hermesId=5", or a mini-game such as
   * "/pages/orchard/game". `data` is its url.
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
