export const walletRequests = { recharge: 5001, deduction: 5007 } as const
export const walletFlows = { recharge: 1, deduction: 2, order: 3 } as const
/** The processes that add money; all others take some. */
export const walletGains = [5001, 5004, 5006]
/** Anything else waits for the staff. */
export const rechargeReviews = { approved: '审核通过', refused: '审核不通过' } as const
