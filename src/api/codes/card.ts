/** Why a gift card or a picking card is of no use any more. */
export const cardStatuses = { used: 2, expired: 3 } as const

/** How an equity card is had: by money that was spent or by points, once there are enough of them. They aren't used up. */
export const waysToCard = { free: 1, bought: 2, bySpending: 3, byPoints: 4 } as const

/** Codes with a rebate, which `tips` explains, and others. */
export const discountCodeTypes = { rebate: 1, share: 2 } as const
/** A code of any other subtype takes off an amount. */
export const discountCodeSubTypes = { rate: 4202 } as const
