/**
 * Types of products. A `series` has several variants, and each `variant` is a product of its own. The buyer buys a
 * variant, never the series. A `combined` product consists of other products.
 */
export const productTypes = { plain: 0, variant: 2, series: 3, combined: 4 } as const

/** Kinds of goods that need more than an ordinary delivery. */
export const goodsKinds = {
  /** A dish, to which extras can be added. */
  dish: 32,
  giftCard: 33,
  /** A card that can be exchanged for goods. */
  pickingCard: 34,
  /** A service in the store, at a time that the buyer chooses. */
  service: 35,
  testKit: 38,
  otherService: 40,
} as const

/** Lists of the parts of a `ProductInfo` that a page needs. The app requests only these parts, by their numbers. */
export const productParts = { page: '1,2,3,4,5,6,7,8', choice: '1,2,3,5,7', look: '2,5,7', kind: '1,2' } as const

export const mediaTypes = { picture: 0, film: 1 } as const
export const descriptionTypes = { phone: 0, computer: 1 } as const

/**
 * Places where a promotion's price is shown. `communityGroup` is a neighbours' purchase. `points` is the points mall,
 * which has no promotions. `usual` is everywhere else.
 */
export const priceScenes = { usual: 0, communityGroup: 1, points: 49 } as const

export const reviewTags = { all: 0, withFollowUp: 1, withPictures: 2 } as const
export const arrivalNoticeChannels = { sms: 1, inApp: 3 } as const

/** Codes for prices in yuan or in points, sent as `priceType`. */
export const priceTypes = { yuan: 7, points: 1 } as const
/** Codes for prices in yuan or in points, sent as `pricingMethod`. The numbers differ from those in `priceTypes`. */
export const pricingMethods = { yuan: 1, points: 2 } as const

/**
 * Recipients of a question about a product. A `consultation` goes to the shop, a `question` to people who have bought
 * the product.
 */
export const consultTypes = { consultation: 0, question: 1 } as const
