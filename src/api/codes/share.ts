/**
 * Kinds of things that can be shared. Each comment below says which `bizValue` the service returns from
 * `share/param/get`: an id, or a record as JSON text. When the app shares the thing, it may send only a part of this
 * value, and the service adds the rest.
 */
export const ShareBizType = {
  /**
   * Printed code with which a maker recommends something. `bizValue` depends on the thing:
   * - for an invitation: `{makerNum}`
   * - for a product: `{makerNum, mpId, shareUserId, pageType}`
   * - for a maker's shop: `{id, shareUserId}`, where `id` is the user id of the shop's owner
   */
  fromMaker: 3,
  /** Product. `bizValue` is its id, or `{mpId, pageType}`. */
  product: 2,
  /** Invitation to register. */
  invitation: 8,
  /** Printed invitation to register. `bizValue` is `{userId}`. */
  printedInvitation: 18,
  /** Discount code. `bizValue` has its data as a `DiscountCode`. The app sends only `{referralCode}`. */
  discountCode: 15,
  /** Live stream. `bizValue` is its id. */
  live: 50,
  /**
   * Neighbours' purchase. `bizValue` is `{hermesId, groupCode, userId}`, with the sharer's id as `userId`. Instead of
   * `userId`, the app sends `isCreateGroup`: if it is true, the service creates a new group for the captain who shares.
   */
  neighbours: 52,
  /** Order for which friends help the buyer to get a gift. `bizValue` is `{orderCode}`. */
  orderHelp: 53,
  /** Order whose buyer's friends get a gift. `bizValue` is `{orderCode}`. */
  orderGift: 70,
  /** Coupon for a friend. `bizValue` has its data as a `Coupon`. The app sends only the coupon's `id`. */
  givenCoupon: 54,
  /**
   * Request for help to unlock a coupon. `bizValue` is `{hermesId, couponHelpRecordId, headPicUrl, nickname}`, with the
   * sharer's picture and nickname.
   */
  couponHelp: 55,
  /** Post. `bizValue` is its id. */
  post: 56,
  /** Activity. `bizValue` is its id. */
  activity: 59,
  /** Topic. `bizValue` is its id. */
  topic: 60,
  /** Group purchase. `bizValue` is `{groupBuyCode, hermesId}`. The app sends only the code. */
  groupBuy: 57,
  /** Bargain. `bizValue` is `{bargainOrderId, hermesId}`. The app sends only the `bargainOrderId`. */
  bargain: 58,
  /** Page with all group purchases. Needs no `bizValue`. */
  groupBuyPage: 61,
  /** Page with all bargains. Needs no `bizValue`. */
  bargainPage: 62,
  /** Page with flash sales. Needs no `bizValue`. */
  seckillPage: 63,
  /** Page with product trials. Needs no `bizValue`. */
  trialPage: 64,
  /** Points mall. Needs no `bizValue`. */
  pointsMall: 68,
  /** Lottery with a turning wheel. `bizValue` is its `hermesId`. */
  turntable: 65,
  /** Lottery with golden eggs. `bizValue` is its `hermesId`. */
  goldenEggs: 66,
  /** Lottery in which members shake their phone. `bizValue` is its `hermesId`. */
  shakeIt: 67,
  /** Lottery with a scratch card. `bizValue` is its `hermesId`. */
  scratchCard: 79,
  /** Page that the retailer has designed. `bizValue` is `{id, type}`. */
  marketingPage: 69,
  /** List of the member's questions to the shop. Needs no `bizValue`. */
  ownConsults: 71,
  /** One of the member's questions to the shop. `bizValue` is its id. */
  ownConsult: 72,
  /** List of the member's questions to other buyers. Needs no `bizValue`. */
  ownQuestions: 73,
  /** One of the member's questions to other buyers. `bizValue` is its id. */
  ownQuestion: 74,
  /** List of all questions to the shop about a product. `bizValue` is the product's `mpId`. */
  productConsults: 75,
  /** One question to the shop about a product. `bizValue` is `{id, mpId}`. */
  productConsult: 76,
  /** List of all questions to other buyers of a product. `bizValue` is the product's `mpId`. */
  productQuestions: 77,
  /** One question to other buyers of a product. `bizValue` is `{id, mpId}`. */
  productQuestion: 78,
} as const
