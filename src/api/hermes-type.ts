/** The kinds of promotion, as all services number them. */
export const HermesType = {
  combo: 1100,
  /** A combo whose parts are fixed; a sub-type. */
  fixedCombo: 1101,
  discount: 1400,
  seckill: 1500,
  preSale: 1900,
  /** A deposit first, the rest later; and all in advance. Sub-types. */
  preSaleDeposit: 1901,
  preSaleWhole: 1902,
  plainPreSale: 2000,
  groupBuy: 2100,
  otherGroupBuy: 2200,
  bargain: 2300,
  trial: 2500,
  communityGroup: 2900,
  /** Picked up at a station, or delivered. Sub-types. */
  communityPickup: 2901,
  communityDelivery: 2902,
} as const
