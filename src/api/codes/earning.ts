/** States of a member as a maker. Any other number counts as `active`. */
export const makerStatuses = {
  none: 0,
  papersMissing: 1,
  underReview: 2,
  active: 3,
  refused: 4,
  mobileUnverified: 5,
} as const

/**
 * States of makers whose registration isn't complete. They earn nothing yet, even if an order names their `makerNum`.
 */
export const incompleteMakerStatuses: number[] = [
  makerStatuses.papersMissing,
  makerStatuses.underReview,
  makerStatuses.refused,
  makerStatuses.mobileUnverified,
]

export const makerKinds = { person: 1, soleTrader: 2, company: 3 } as const
/**
 * Recipients of a maker's income, who also sign the agreement with the payment provider. `owner` means the personal
 * account of a sole trader.
 */
export const payeeTypes = { company: 1, owner: 2, person: 3 } as const
export const papersStatuses = { underReview: 1, approved: 2, refused: 3 } as const
/** Papers whose text the service reads from a photo: the front of an identity card, a business licence, a bank card. */
export const scannedPaperTypes = { identity: 1, licence: 2, bank: 3 } as const

/**
 * State of a maker's agreement with the payment provider, without which the maker can't withdraw anything. With any
 * other number, the app asks the maker to sign.
 */
export const agreementStatuses = { signed: 9 } as const
export const cashOutStatuses = { running: 11, succeeded: 12, failed: 13 } as const

/** Kinds of people and companies that a maker has invited. */
export const invitedTypes = { members: 0, makers: 1, merchants: 2 } as const
export const bindingStatuses = { lapsed: 2 } as const
/** Visitors of a maker's shop: members and makers whom its owner has invited, and all others. */
export const visitorTypes = { members: 1, makers: 2, others: 3 } as const

/**
 * Kinds of income, sent as `accountType`. `share` is income from sharing. Requests without an `accountType` mean the
 * maker's own income, except those in `withdrawal.ts`, which mean the member's commission.
 */
export const incomeAccounts = { share: 9 } as const

/**
 * Kinds of transactions of a maker's income. Income from an order is `frozen` first and `released` later. If the goods
 * are returned or the order is cancelled, the service takes back frozen as well as released income.
 */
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

/** Kinds of transactions that the income filter leaves out: withdrawals and manual corrections. */
export const incomeKindsNotInFilter = ['8400', '8300', '8301', '8302', '8303']

/** Kinds of transactions by what has caused them: an order or a return. Their details contain its code. */
export const incomeKindsBySource = { order: [8001, 8003, 8101, 8103, 8201, 8203], return: [8002, 8102, 8202] }

/** Codes for the two groups of kinds of income, sent as `parentCode`: a maker's own income, and income from sharing. */
export const incomeParentCodes = { maker: '8_0_1', share: '9_0_1' } as const

/** States of a member as a distributor. With `refused` and `notApplied`, the page offers to apply. */
export const distributorStatuses = { applied: 0, refused: 1, accepted: 2, unqualified: 3, notApplied: 4 } as const

/**
 * Kinds of transactions of the commission account. A withdrawal has two transactions: one for the request, one for the
 * decision.
 */
export const commissionTransactionTypes = {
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

/**
 * Types of commission, grouped by what has earned them. The page with the details of a commission shows different rows
 * for each group.
 */
export const commissionTypesBySource = { invitations: [1, 2], orders: [3, 4], upgrades: [5, 6], storeOrders: [9] }
/** Types of the entries in `commissionOrderFlowList`, grouped by the state of the money. */
export const commissionTransactionTypesByState = { free: [0, 3, 4], frozen: [1], returned: [2] }
