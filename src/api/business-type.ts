/** What cart and checkout calls name the kinds of buying by. */
export const businessTypes = {
  mall: 1,
  communityGroup: 2,
  scan: 3,
  points: 4,
  store: 5,
  trial: 6,
  /** At once, past the cart, at the ordinary price. */
  alone: 10,
  deposit: 13,
  pickingCard: 16,
  service: 17,
  bargain: 18,
  groupBuy: 20,
  /** Won in a lottery. */
  prize: 21,
  /** What is left to pay of a pre-sale. */
  balance: 31,
} as const
