/** Reasons why a gift card or a picking card (a prepaid card for goods) can't be used any more. */
export const cardStatuses = { used: 2, expired: 3 } as const

/**
 * Ways to get an equity card, which gives members benefits. `bySpending` and `byPoints` need a certain amount of spent
 * money or points, but the card doesn't use them up.
 */
export const equityCardReceiveTypes = { free: 1, bought: 2, bySpending: 3, byPoints: 4 } as const

/**
 * Kinds of discount codes. A `rebate` code also brings a rebate, which its `tips` explain. A `share` code is an
 * ordinary discount code.
 */
export const discountCodeTypes = { rebate: 1, share: 2 } as const
/** Subtypes of discount codes. `rate` takes off a percentage. Any other number takes off a fixed amount. */
export const discountCodeSubTypes = { rate: 4202 } as const
