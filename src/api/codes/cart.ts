/** What cart and checkout calls name the kinds of buying by. */
export const businessTypes = {
  /** These have carts: a checkout without `mpList` buys what is checked there and can be bought. */
  mall: 1,
  communityGroup: 2,
  scan: 3,
  store: 5,
  /** The others go past the cart, at the price of the line's `mainHermesId`; without one, at the ordinary price. */
  alone: 10,
  service: 17,
  /** Bought for the points, and the money beside them, of the `pointPriceVO`. */
  points: 4,
  trial: 6,
  /** What is paid first of a pre-sale. */
  deposit: 13,
  pickingCard: 16,
  bargain: 18,
  groupBuy: 20,
  /** Won in a lottery. */
  prize: 21,
  /** What is left to pay of a pre-sale. */
  balance: 31,
} as const
