/** How far an after-sale case has come. */
export const returnStatus = {
  applied: 4000,
  /** The money is on its way, or an exchange waits for the old goods. Goods that come back for money are at once `sending`. */
  accepted: 4010,
  refused: 4020,
  /** The goods come back. With a `sendBackStatus` of 0 the member has yet to send them. */
  sending: 4030,
  exchanged: 4040,
  /** They came back, and weren't accepted. */
  turnedBack: 4041,
  refunded: 4099,
  revoked: 9000,
} as const
