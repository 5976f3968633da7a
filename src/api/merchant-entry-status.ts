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
