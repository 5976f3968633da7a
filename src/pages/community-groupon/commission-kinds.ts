import { captainCommissionStates, captainCommissionTypes } from '@/api/codes/neighbours'
import type { CommissionFlow } from '@/api/commission'

const { captain, station, sharing, secondSharing, guide, paid } = captainCommissionTypes
const texts: Record<number, string> = {
  [captain]: '团长佣金',
  [station]: '自提点佣金',
  [captainCommissionTypes.invitation]: '一级邀请佣金',
  [captainCommissionTypes.secondInvitation]: '二级邀请佣金',
  [sharing]: '一级分销佣金',
  [secondSharing]: '二级分销佣金',
  [guide]: '导购佣金',
  [captainCommissionTypes.referralCode]: '推荐码',
  [paid]: '下单抵扣佣金',
  [captainCommissionTypes.upgrade]: '一级升级',
  [captainCommissionTypes.secondUpgrade]: '二级升级',
}
const all = 0

/**
 * Options to filter a captain's commission by type, which says how it was earned or spent. The value 0 finds all types.
 */
export const commissionTypeOptions = [
  { text: '全部类型', value: all },
  ...Object.entries(texts).map(([value, text]) => ({ text, value: Number(value) })),
]
export const commissionTypeText = (type: number) => texts[type] ?? ''

const paidOut = { text: '直接发放', value: captainCommissionStates.paidOut }
const statesFromOrders = [
  { text: '冻结', value: captainCommissionStates.frozen },
  { text: '解冻', value: captainCommissionStates.released },
  { text: '售后', value: captainCommissionStates.returned },
]
const statesOfSpending = [
  { text: '抵扣', value: captainCommissionStates.spent },
  { text: '订单回滚', value: captainCommissionStates.givenBack },
]

const typesFromOrders: number[] = [captain, station, sharing, secondSharing, guide]

export function commissionStateOptions(type: number) {
  if (!type) return [{ text: '全部状态', value: all }, paidOut, ...statesFromOrders]
  if (typesFromOrders.includes(type)) return statesFromOrders
  return type === paid ? statesOfSpending : [paidOut]
}

/**
 * Whether an entry adds to the captain's commission. False for commission that was spent, or taken back because buyers
 * returned their goods.
 */
export const isGain = ({ accountProcessType }: CommissionFlow) =>
  accountProcessType !== captainCommissionStates.spent && accountProcessType !== captainCommissionStates.returned
