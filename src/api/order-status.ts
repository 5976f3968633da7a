/** How far an order has come, as all services number it. */
export const orderStatus = {
  /** Also a pre-sale whose balance is open. */
  toPay: 1010,
  /** Shown by its `orderStatusStr` alone. */
  other: 1030,
  toShip: 1050,
  toReceive: 1060,
  /** The buyer has the goods, and can tell of them. */
  received: 1070,
  done: 1999,
  cancelled: 9000,
} as const
