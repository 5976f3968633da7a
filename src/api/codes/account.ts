/**
 * Directions of an account's movements. Any code other than `gain` counts as a loss. Money that comes in frozen is a
 * gain, and its release is another one.
 */
export const transactionDirections = { gain: 1, loss: 2 } as const

export const walletApplicationTypes = { recharge: 5001, deduction: 5007 } as const
export const walletTransactionTypes = { recharge: 1, deduction: 2, order: 3 } as const
/** Codes of the wallet's movements that add money. All others take money out. */
export const walletGainTypes = [5001, 5004, 5006]
/**
 * Results of the staff's review of an application to add money to the wallet, or to take money out. Any other text
 * means that the review isn't finished.
 */
export const walletApprovalResults = { approved: '审核通过', refused: '审核不通过' } as const

/** Kinds of accounts that withdrawals are paid to. */
export const receiptChannelTypes = { alipay: 1, wechat: 2, bankCard: 3 } as const

export const withdrawalStatuses = { pending: 0, succeeded: 1, failed: 2 } as const
