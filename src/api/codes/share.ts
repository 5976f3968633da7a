/**
 * What is shared, and what `share/param/get` answers as its `bizValue`: an id, or a record as JSON text. Where the app sends
 * less than stands here, the service adds it.
 */
export const ShareBizType = {
  /**
   * A maker's printed code: `{makerNum}`, with `{mpId, shareUserId, pageType}` for a product, or `{id, shareUserId}` for the shop
   * of the member `id`.
   */
  fromMaker: 3,
  /** The product's id, or `{mpId, pageType}`. */
  product: 2,
  /** An invitation to register. */
  invitation: 8,
  /** The same from a printed code: `{userId}`. */
  printedInvitation: 18,
  /** The code's face: a `DiscountCode`. The app sends its `referralCode`. */
  discountCode: 15,
  /** The live's id. */
  live: 50,
  /**
   * To a neighbours' purchase: `{hermesId, groupCode, userId}`, the last of who shares it. The app sends `isCreateGroup` for a
   * captain, who gets a new group for it.
   */
  neighbours: 52,
  /** An order for which friends help, and one that lets them have something, too: `{orderCode}`. */
  orderHelp: 53,
  orderGift: 70,
  /** The coupon's face: a `Coupon`. The app sends its `id`. */
  givenCoupon: 54,
  /** `{hermesId, couponHelpRecordId, headPicUrl, nickname}`, the last two of who shares it. */
  couponHelp: 55,
  /** The id of a post, an activity or a topic. */
  post: 56,
  activity: 59,
  topic: 60,
  /** `{groupBuyCode, hermesId}`. The app sends the bare code. */
  groupBuy: 57,
  /** `{bargainOrderId, hermesId}`. The app sends the bare id. */
  bargain: 58,
  /** Pages that need no value. */
  groupBuyPage: 61,
  bargainPage: 62,
  seckillPage: 63,
  trialPage: 64,
  pointsMall: 68,
  /** The `hermesId` of a game. */
  turntable: 65,
  goldenEggs: 66,
  shakeIt: 67,
  scratchCard: 79,
  /** A page that the retailer lays out: `{id, type}`. */
  marketingPage: 69,
  /** A member's own questions, to the shop and to other buyers, which need no value, and one of their threads by its id. */
  ownConsults: 71,
  ownConsult: 72,
  ownQuestions: 73,
  ownQuestion: 74,
  /** Those about a product, by its `mpId`, and one of them: `{id, mpId}`. */
  productConsults: 75,
  productConsult: 76,
  productQuestions: 77,
  productQuestion: 78,
} as const
