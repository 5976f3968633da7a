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
