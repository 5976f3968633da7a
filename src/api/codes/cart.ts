/**
 * Kinds of purchases in the requests for carts and checkouts.
 * - `mall`, `communityGroup`, `scan` and `store` have carts. A checkout without `mpList` buys the checked lines of the
 *   cart that can be bought.
 * - All other kinds have no cart. `alone`, `service`, `trial`, `deposit` and `groupBuy` use the price of the promotion
 *   in `mainHermesId`. Without it, `alone` and `service` use the ordinary price. A `bargain` uses its lowest price, and
 *   a `prize` is free.
 */
export const businessTypes = {
  mall: 1,
  communityGroup: 2,
  scan: 3,
  store: 5,
  alone: 10,
  service: 17,
  /** Goods that cost points, and possibly money, as in `pointPriceVO`. */
  points: 4,
  trial: 6,
  /** First payment for a pre-sale: its deposit. */
  deposit: 13,
  pickingCard: 16,
  bargain: 18,
  groupBuy: 20,
  /** Prize from a lottery. */
  prize: 21,
  /** Second payment for a pre-sale, after the deposit. */
  balance: 31,
} as const
