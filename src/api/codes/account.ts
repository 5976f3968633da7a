/**
 * Which way an account's movement goes: anything but a gain takes away. What comes in frozen is a gain, and so is its
 * release.
 */
export const changeTypes = { gain: 1, loss: 2 } as const

export const walletRequests = { recharge: 5001, deduction: 5007 } as const
export const walletFlows = { recharge: 1, deduction: 2, order: 3 } as const
/** The processes that add money; all others take some. */
export const walletGains = [5001, 5004, 5006]
/** Anything else waits for the staff. */
export const rechargeReviews = { approved: '审核通过', refused: '审核不通过' } as const

/** The kinds of accounts that withdrawals are paid to. */
export const channelTypes = { alipay: 1, wechat: 2, bankCard: 3 } as const

export const withdrawalStatuses = { pending: 0, succeeded: 1, failed: 2 } as const
