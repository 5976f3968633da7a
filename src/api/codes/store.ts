/**
 * States of a store or a pickup station. A station without a state counts as open, but a store in the cart needs its
 * state.
 */
export const businessStatuses = { resting: 0, open: 1 } as const

/** Ways in which a store delivers: by parcel, or by a courier from nearby. */
export const salesChannels = { shipping: '110001', nearby: '110003' } as const

/** States of a company's application to sell goods in this shop. */
export const merchantEntryStatus = {
  sent: 1,
  accepted: 2,
  refused: 3,
  depositDue: 4,
  voucherSent: 5,
  voucherAccepted: 6,
  voucherRefused: 7,
} as const
