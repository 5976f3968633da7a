/** The kinds of accounts that withdrawals are paid to. */
export const channelTypes = { alipay: 1, wechat: 2, bankCard: 3 } as const
