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
