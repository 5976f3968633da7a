/** How far an order has come, as all services number it. */
export const orderStatus = {
  toPay: 1010,
  toShip: 1050,
  toReceive: 1060,
  /** The buyer has the goods, and can tell of them. */
  received: 1070,
  done: 1999,
  cancelled: 9000,
} as const
