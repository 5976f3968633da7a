/**
 * Whether a transaction has added money or points to an account. Any code other than `gain` counts as a loss. Frozen
 * money counts as a gain twice: when it comes in, and when it is released.
 */
export const transactionDirections = { gain: 1, loss: 2 } as const

export const walletApplicationTypes = { recharge: 5001, deduction: 5007 } as const
export const walletTransactionTypes = { recharge: 1, deduction: 2, order: 3 } as const
/** Codes of the wallet's transactions that add money. All others take money out. */
export const walletGainTypes = [5001, 5004, 5006]
/**
 * Decisions of the retailer's staff on an application to add money to the wallet, or to take money out. Any other text
 * means that the staff hasn't decided yet.
 */
export const walletApprovalResults = { approved: '审核通过', refused: '审核不通过' } as const

/** Kinds of accounts that withdrawals are paid to. */
export const receiptChannelTypes = { alipay: 1, wechat: 2, bankCard: 3 } as const

export const withdrawalStatuses = { pending: 0, succeeded: 1, failed: 2 } as const
