import type { CommissionFlow } from '@/api/commission'

const texts = [
  '团长佣金',
  '自提点佣金',
  '一级邀请佣金',
  '二级邀请佣金',
  '一级分销佣金',
  '二级分销佣金',
  '导购佣金',
  '推荐码',
  '下单抵扣佣金',
  '一级升级',
  '二级升级',
]
const all = 0

/** What commission comes from, or is spent for. The value of "all" is 0. */
export const commissionTypes = [
  { text: '全部类型', value: all },
  ...texts.map((text, place) => ({ text, value: place + 1 })),
]
export const commissionTypeText = (type: number) => texts[type - 1] ?? ''

const paidOut = { text: '直接发放', value: 1 }
const fromOrders = [
  { text: '冻结', value: 3 },
  { text: '解冻', value: 5 },
  { text: '售后', value: 6 },
]
const spent = [
  { text: '抵扣', value: 4 },
  { text: '订单回滚', value: 7 },
]

/** The states that commission of a type can have. */
export function commissionStates(type: number) {
  if (!type) return [{ text: '全部状态', value: all }, paidOut, ...fromOrders]
  if ([1, 2, 5, 6, 7].includes(type)) return fromOrders
  return type === 9 ? spent : [paidOut]
}

/** What was spent, or went back with an order; all else comes in. */
export const isGain = ({ accountProcessType }: CommissionFlow) => ![4, 6].includes(accountProcessType)
