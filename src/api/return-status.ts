/** How far an after-sale case has come. */
export const returnStatus = {
  applied: 4000,
  accepted: 4010,
  refused: 4020,
  /** The goods are on their way back. */
  sending: 4030,
  exchanged: 4040,
  /** They came back, and weren't accepted. */
  turnedBack: 4041,
  refunded: 4099,
  revoked: 9000,
} as const
