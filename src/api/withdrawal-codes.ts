/** The kinds of accounts that withdrawals are paid to. */
export const channelTypes = { alipay: 1, wechat: 2, bankCard: 3 } as const

export const withdrawalStatuses = { pending: 0, succeeded: 1, failed: 2 } as const
