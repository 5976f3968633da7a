/** The kinds of promotion, as all services number them. */
export const HermesType = {
  combo: 1100,
  /** A combo whose parts are fixed, and one whose parts the buyer chooses. Sub-types. */
  fixedCombo: 1101,
  chosenCombo: 1102,
  discount: 1400,
  seckill: 1500,
  /** Of goods that are bought together: further ones for little money, money off, gifts. */
  addOn: 1600,
  moneyOff: 1700,
  gift: 1800,
  preSale: 1900,
  /** A deposit first, the rest later; and all in advance. Sub-types. */
  preSaleDeposit: 1901,
  preSaleWhole: 1902,
  plainPreSale: 2000,
  groupBuy: 2100,
  otherGroupBuy: 2200,
  bargain: 2300,
  trial: 2500,
  /** For nothing, and for little. Sub-types. */
  freeTrial: 2501,
  paidTrial: 2502,
  communityGroup: 2900,
  /** Picked up at a station, or delivered. Sub-types. */
  communityPickup: 2901,
  communityDelivery: 2902,
} as const

export type HermesTypeOf<Name extends keyof typeof HermesType> = (typeof HermesType)[Name]

/** How far a promotion has come, as all services number it. */
export const hermesStatuses = { announced: 2, running: 4 } as const

/** Whoever opened a group. Any other code: has joined it. */
export const collageRoles = { founder: 1 } as const
export const collageStatuses = { forming: 1, succeeded: 2, failed: 3 } as const

/** Friends can still help; it is too late; the lowest price is reached. */
export const bargainStatuses = { running: 1, failed: 2, succeeded: 3 } as const

/** What has become of an application. */
export const trialDraws = { notDrawn: 0, lost: 1, won: 2, cancelled: 3 } as const
export const trialReportStatuses = { underReview: 0, refused: 1, approved: 2 } as const

/** Goods are on sale unless they are to come. A slot of status 0 has no tab. */
export const seckillStatuses = { running: 1, toCome: 2 } as const

/** `posted` is sent to an address that the winner names, `goods` by an order. */
export const awardTypes = { goods: 1, points: 2, posted: 3, none: 4 } as const
export const prizeStatuses = { toClaim: 0, claimed: 1, tooLate: 2 } as const

/** Of an order that friends help with. `done`: who asks has helped, or it is theirs and needs no more help. The last two look alike. */
export const orderShareStatuses = { open: 0, done: 1, tooLate: 2, failed: 3 } as const
