import { HermesType } from '@/api/codes/promotion'

const soldWords: Record<number, string> = {
  [HermesType.preSale]: '已预定',
  [HermesType.seckill]: '已售',
  [HermesType.groupBuy]: '已拼',
  [HermesType.communityGroup]: '已团',
}

/** Returns the number of sales as a text that fits the kind of promotion, such as "已拼20件". */
export function saleCountText(count: number, { hermesType = 0, isPoints = false }) {
  const roundedCount = count > 10000 ? `${Math.floor(count / 10000)}万+` : count
  return isPoints ? `月兑换${roundedCount}` : `${soldWords[hermesType] ?? '月销'}${roundedCount}件`
}
