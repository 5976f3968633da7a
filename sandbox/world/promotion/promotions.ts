import { day, hour, now, startOfDay } from '../tools/clock'
import { products, type Product } from '../goods/goods'
import { luck, luckyNumber } from '../tools/luck'
import { table } from '../tools/table'

export interface Promotion {
  id: number
  /** 1400 a discount, 1500 a seckill. */
  type: number
  subType: number
  title: string
  tag: string
  startTime: number
  endTime: number
  /** What is left of the price. */
  factor: number
  productIds: number[]
  /** Pieces of each SKU at this price. */
  stock: number
}

const some = (fraction: number, ...keys: string[]) =>
  products.filter(({ id }) => luck(...keys, id) < fraction).map(({ id }) => id)

export const promotions = table<Promotion>('promotions', () => [
  {
    id: 1400001,
    type: 1400,
    subType: 1401,
    title: '换季特惠',
    tag: '特惠价',
    startTime: startOfDay() - 3 * day,
    endTime: startOfDay() + 12 * day,
    factor: 0.85,
    productIds: some(0.15, 'discount'),
    stock: 500,
  },
])

/** When the seckills of a day start; each lasts until the next one. */
const seckillHours = [0, 8, 10, 14, 18, 20, 22]

const seckillsByStart = new Map<number, Promotion>()

function seckillFrom(startTime: number, endTime: number) {
  const id = 1_500_000_000 + startTime / hour
  const seckill = seckillsByStart.get(startTime) ?? {
    id,
    type: 1500,
    subType: 1501,
    title: '限时秒杀',
    tag: '秒杀价',
    startTime,
    endTime,
    factor: 0.7,
    productIds: some(0.08, 'seckill', String(id)),
    stock: 60,
  }
  seckillsByStart.set(startTime, seckill)
  return seckill
}

/** The running seckill, and those that follow it within a day. */
export function seckills(): Promotion[] {
  const starts = [0, 1, 2].flatMap((days) => seckillHours.map((at) => startOfDay() + days * day + at * hour))
  const running = starts.findLastIndex((start) => start <= now())
  return seckillHours.map((_, place) => seckillFrom(starts[running + place], starts[running + place + 1]))
}

export const isRunning = ({ startTime, endTime }: { startTime: number; endTime: number }) =>
  startTime <= now() && now() < endTime

/** The running promotion of a product; a seckill goes before a discount. */
export const promotionOf = ({ id }: Product) =>
  [seckills()[0], ...promotions].find((promotion) => promotion.productIds.includes(id) && isRunning(promotion))

export const soldAt = (promotion: Promotion, skuId: number) =>
  luckyNumber(0, promotion.stock - 1, 'promotion-sold', promotion.id, skuId)

/** Who wants to be told when a seckill starts. */
export const seckillReminders = table<{ memberId: number; seckillId: number; productId: number }>(
  'seckill-reminders',
  () => [],
  { isKept: true },
)
