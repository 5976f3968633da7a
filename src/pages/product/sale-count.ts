import { HermesType } from '@/api/codes/promotion'

const words: Record<number, string> = {
  [HermesType.preSale]: '已预定',
  [HermesType.seckill]: '已售',
  [HermesType.groupBuy]: '已拼',
  [HermesType.communityGroup]: '已团',
}

/** Returns the number of sales as a text that fits the kind of promotion, such as "已拼20件". */
export function saleCount(count: number, { hermesType = 0, isPoints = false }) {
  const shown = count > 10000 ? `${Math.floor(count / 10000)}万+` : count
  return isPoints ? `月兑换${shown}` : `${words[hermesType] ?? '月销'}${shown}件`
}
