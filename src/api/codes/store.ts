/** Whether a store or a station serves now. One that says nothing does. */
export const businessStatuses = { resting: 0, open: 1 } as const

/** How the goods of a store come to the shopper. */
export const salesChannels = { shipping: '110001', nearby: '110003' } as const

/** How far a company's application to sell here has come. */
export const entryStatus = {
  sent: 1,
  accepted: 2,
  refused: 3,
  depositDue: 4,
  voucherSent: 5,
  voucherAccepted: 6,
  voucherRefused: 7,
} as const
