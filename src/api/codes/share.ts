/**
 * Kinds of things that can be shared. The comment on each kind says which `bizValue` `share/param/get` returns: an id,
 * or a record as JSON text. The app may send only a part of it when it shares the thing. The service then adds the
 * rest. `hermesId` is the id of a promotion.
 */
export const ShareBizType = {
  /**
   * Printed code with which a maker recommends something. Makers earn by recommending goods.
   * - Invitation: `{makerNum}`.
   * - Product: `{makerNum, mpId, shareUserId, pageType}`.
   * - The maker's shop: `{id, shareUserId}`, where `id` is the member's.
   */
  fromMaker: 3,
  /** Product: its id, or `{mpId, pageType}`. */
  product: 2,
  /** Invitation to register. */
  invitation: 8,
  /** Printed invitation to register: `{userId}`. */
  printedInvitation: 18,
  /** Discount code: its data as a `DiscountCode`. The app sends `{referralCode}` only. */
  discountCode: 15,
  /** Live stream: its id. */
  live: 50,
  /**
   * Neighbours' purchase: `{hermesId, groupCode, userId}`, where `userId` is the sharer's. The app sends
   * `isCreateGroup` instead of `userId`. If it is true, the service creates a new group for the captain who shares.
   */
  neighbours: 52,
  /** Order for which friends help the buyer to get a gift: `{orderCode}`. */
  orderHelp: 53,
  /** Order whose buyer's friends get a gift: `{orderCode}`. */
  orderGift: 70,
  /** Coupon for a friend: its data as a `Coupon`. The app sends the coupon's `id` only. */
  givenCoupon: 54,
  /**
   * Request for help to unlock a coupon: `{hermesId, couponHelpRecordId, headPicUrl, nickname}`. Picture and nickname
   * are the sharer's.
   */
  couponHelp: 55,
  /** Post: its id. */
  post: 56,
  /** Activity: its id. */
  activity: 59,
  /** Topic: its id. */
  topic: 60,
  /** Group purchase: `{groupBuyCode, hermesId}`. The app sends the code only. */
  groupBuy: 57,
  /** Bargain: `{bargainOrderId, hermesId}`. The app sends the id only. */
  bargain: 58,
  /** Page with all group purchases. Needs no value. */
  groupBuyPage: 61,
  /** Page with all bargains. Needs no value. */
  bargainPage: 62,
  /** Page with flash sales. Needs no value. */
  seckillPage: 63,
  /** Page with product trials. Needs no value. */
  trialPage: 64,
  /** Points mall. Needs no value. */
  pointsMall: 68,
  /** Game: its `hermesId`. */
  turntable: 65,
  /** Game: its `hermesId`. */
  goldenEggs: 66,
  /** Game: its `hermesId`. */
  shakeIt: 67,
  /** Game: its `hermesId`. */
  scratchCard: 79,
  /** Page that the retailer has designed: `{id, type}`. */
  marketingPage: 69,
  /** The member's questions to the shop. Needs no value. */
  ownConsults: 71,
  /** A question from the member to the shop: its id. */
  ownConsult: 72,
  /** The member's questions to other buyers. Needs no value. */
  ownQuestions: 73,
  /** A question from the member to other buyers: its id. */
  ownQuestion: 74,
  /** Questions to the shop about a product: its `mpId`. */
  productConsults: 75,
  /** A question to the shop about a product: `{id, mpId}`. */
  productConsult: 76,
  /** Questions to other buyers of a product: its `mpId`. */
  productQuestions: 77,
  /** A question to other buyers of a product: `{id, mpId}`. */
  productQuestion: 78,
} as const
