/** Of a series one of its variants is bought, each a product of its own. A combined product consists of others. */
export const productTypes = { plain: 0, variant: 2, series: 3, combined: 4 } as const

/** Goods that aren't simply sent. */
export const goodsKinds = {
  /** With extras. */
  dish: 32,
  giftCard: 33,
  /** Stands for other goods. */
  pickingCard: 34,
  /** Is had at the shop, at a time that the buyer chooses. */
  service: 35,
  testKit: 38,
  otherService: 40,
} as const

/** Which parts of a `ProductInfo` are asked for, by their numbers. */
export const productParts = { page: '1,2,3,4,5,6,7,8', choice: '1,2,3,5,7', look: '2,5,7', kind: '1,2' } as const

export const mediaTypes = { picture: 0, film: 1 } as const
export const descriptionTypes = { phone: 0, computer: 1 } as const

/** Where a promotion's price is shown: in a neighbourhood's purchase, in the points mall, which has none, or anywhere else. */
export const priceScenes = { usual: 0, communityGroup: 1, points: 49 } as const

export const reviewTags = { all: 0, withFollowUp: 1, withPictures: 2 } as const
export const noticeWays = { sms: 1, inApp: 3 } as const

/** Codes by which goods are priced in yuan, or in points. */
export const priceTypes = { yuan: 7, points: 1 } as const
export const pricingMethods = { yuan: 1, points: 2 } as const

/** What is asked about a product: the shop, or those who have bought it. */
export const consultTypes = { consultation: 0, question: 1 } as const
