// Codes of the distributors. The sandbox uses them too, and can't load the modules that ask.

/** How far somebody is with becoming one. With `refused` and `notApplied` the page offers to apply. */
export const distributorStatuses = { applied: 0, refused: 1, accepted: 2, unqualified: 3, notApplied: 4 } as const

/** What moves the commission account. */
export const commissionProcesses = {
  withdrawal: 20,
  paidOut: 21,
  withdrawalRefused: 22,
  orderUndone: 23,
  spent: 24,
  frozen: 32,
  released: 34,
  addedByHand: 500,
  takenByHand: 599,
} as const

/** What a commission was earned by; each `type` has its own facts. */
export const commissionSources = { invitations: [1, 2], orders: [3, 4], upgrades: [5, 6], storeOrders: [9] }
/** What has become of its parts. */
export const commissionStates = { free: [0, 3, 4], frozen: [1], returned: [2] }
