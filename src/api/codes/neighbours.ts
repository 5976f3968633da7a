export const captainStatus = { applied: 0, approved: 1, refused: 2, suspended: 3 } as const
export const selfStationTypes = { own: 2, none: 3 } as const
/**
 * Roles that a captain can give up. `captain` ends everything including the pickup station, `station` ends only the
 * station.
 */
export const captainExitTypes = { captain: 1, station: 2 } as const

export const captainGroupStatuses = { running: 0, succeeded: 1, failed: 2 } as const
/**
 * Kinds of targets that a neighbours' purchase has to reach, or a captain's group in it: an amount in yuan, or a number
 * of orders.
 */
export const captainGroupTargets = { amount: 1, orders: 2 } as const

/**
 * Reasons for transactions of a captain's commission. Only `paid` spends commission, which has then paid for an order.
 * All others earn it.
 */
export const captainCommissionTypes = {
  captain: 1,
  station: 2,
  /** Commission for people whom the captain has invited. */
  invitation: 3,
  /** Commission for people whom the captain has invited indirectly, through somebody else. */
  secondInvitation: 4,
  /** Commission for orders of people whom the captain has invited. */
  sharing: 5,
  /** Commission for orders of people whom the captain has invited indirectly, through somebody else. */
  secondSharing: 6,
  guide: 7,
  referralCode: 8,
  paid: 9,
  upgrade: 10,
  secondUpgrade: 11,
} as const
/**
 * States of a commission:
 * - `paidOut` was paid at once.
 * - `frozen` waits until the order is completed, and then becomes `released`.
 * - `returned` was taken back after a return or refund of the goods.
 */
export const captainCommissionStates = {
  paidOut: 1,
  frozen: 3,
  spent: 4,
  released: 5,
  returned: 6,
  /** Commission that had paid for an order, and was returned when the order was cancelled. */
  givenBack: 7,
} as const
