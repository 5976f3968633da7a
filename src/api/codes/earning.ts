/** Whoever has another one works already, as with `active`. */
export const makerStatuses = {
  none: 0,
  papersMissing: 1,
  underReview: 2,
  active: 3,
  refused: 4,
  mobileUnverified: 5,
} as const

/** What they have to do comes first: until then they earn nothing. */
export const idleMakers: number[] = [
  makerStatuses.papersMissing,
  makerStatuses.underReview,
  makerStatuses.refused,
  makerStatuses.mobileUnverified,
]

export const makerKinds = { person: 1, soleTrader: 2, company: 3 } as const
/** Who is paid, and so signs the agreement: a company, a sole trader to the owner's account, or a person. */
export const payeeTypes = { company: 1, owner: 2, person: 3 } as const
export const papersStatuses = { underReview: 1, approved: 2, refused: 3 } as const
/** The front of an identity card, a business licence, a bank card. */
export const cardTypes = { identity: 1, licence: 2, bank: 3 } as const

/** Withdrawals need a signed agreement with the payment provider; any other code asks for it. */
export const agreementStatuses = { signed: 9 } as const
export const cashOutStatuses = { running: 11, succeeded: 12, failed: 13 } as const

/** Whom a maker has invited. */
export const invitedTypes = { members: 0, makers: 1, merchants: 2 } as const
export const bindingStatuses = { lapsed: 2 } as const
/** Who looks at a maker's shop: those whom the maker has invited, and all others. */
export const visitorTypes = { members: 1, makers: 2, others: 3 } as const

/** Without an `accountType` a maker's own income is meant. */
export const incomeAccounts = { share: 9 } as const

/** What an order brings, frozen at first and then free, and what a return or a cancellation takes back of either. */
export const incomeKinds = {
  frozen: 8001,
  frozenReturned: 8002,
  frozenCancelled: 8003,
  released: 8101,
  returned: 8102,
  cancelled: 8103,
  withdrawing: 8300,
  withdrawn: 8301,
  withdrawalRefused: 8302,
  corrected: 8400,
} as const

/** Withdrawals and corrections by hand aren't filtered by. */
export const unfilteredIncomes = ['8400', '8300', '8301', '8302', '8303']

/** The kinds that are known by their order, and those known by their return. */
export const incomeSources = { order: [8001, 8003, 8101, 8103, 8201, 8203], return: [8002, 8102, 8202] }

/** Whose kinds of income they are. */
export const incomeParents = { maker: '8_0_1', share: '9_0_1' } as const

/** How far somebody is with becoming one. With `refused` and `notApplied` the page offers to apply. */
export const distributorStatuses = { applied: 0, refused: 1, accepted: 2, unqualified: 3, notApplied: 4 } as const

/** What moves the commission account. A withdrawal has two rows: when it was asked for, and when it was decided. */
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
