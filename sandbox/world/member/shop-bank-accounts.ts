/** Bank accounts of the shop, to which members transfer money for a recharge. */
export const shopBankAccounts = [
  {
    receivingBank: '招商银行上海张江支行',
    receivingName: '上海流明商业有限公司',
    receivingNumber: '121900010010888',
  },
  {
    receivingBank: '中国工商银行上海浦东分行',
    receivingName: '上海流明商业有限公司',
    receivingNumber: '1001280909200136652',
  },
]
