// Codes of after-sale cases. The sandbox uses them too, and can't load the modules that ask.

/**
 * What is asked for goods of an order. Higher numbers are the staff's own, such as a price difference: there the goods stay,
 * and the shopper has no form for them.
 */
export const returnTypes = {
  /** Money alone, for goods that haven't been sent, and for those that have: these stay with the buyer. */
  refundUnsent: 1,
  refundSent: 2,
  /** The goods come back, for money or for new ones. */
  giveBack: 3,
  exchange: 4,
} as const

/** Who brings the goods back. */
export const goodsReturnTypes = { sentByMember: 0, pickedUp: 1 } as const
export const shipStatuses = { unsent: 1, sent: 2 } as const
export const soReturnStatuses = { all: 1, open: 2 } as const

/**
 * The `index` of two steps of a road, which has any number of them: `ended` is the last. Once `handled` is lit and the next
 * isn't, the return stands at the last step but one.
 */
export const roadSteps = { handled: 3, ended: 5 } as const
