/*
 * Sets up two flash sales and one discount as table rows and answers which of them applies to a
 * product at the moment. The product selections and sold counts are drawn from keys, while the
 * start and end times hang on the start of the day on which the rows are built.
 */
import { day, hour, now, startOfDay } from './clock'
import { products, type Product } from './goods'
import { luck, luckyNumber } from './luck'
import { table } from './table'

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

/**
 * The order of the rows matters: `promotionOf` takes the first match, so a seckill wins over the
 * discount only because it stands before it.
 */
export const promotions = table<Promotion>('promotions', () => {
  const today = startOfDay()
  const seckill = (id: number, startTime: number, endTime: number): Promotion => {
    const productIds = some(0.08, 'seckill', String(id))
    return {
      id,
      type: 1500,
      subType: 1501,
      title: '限时秒杀',
      tag: '秒杀价',
      startTime,
      endTime,
      factor: 0.7,
      productIds,
      stock: 60,
    }
  }
  return [
    seckill(1500001, today, today + 2 * day),
    seckill(1500002, today + 2 * day, today + 2 * day + 12 * hour),
    {
      id: 1400001,
      type: 1400,
      subType: 1401,
      title: '换季特惠',
      tag: '特惠价',
      startTime: today - 3 * day,
      endTime: today + 12 * day,
      factor: 0.85,
      productIds: some(0.15, 'discount'),
      stock: 500,
    },
  ]
})

/**
 * The start counts and the end doesn't, so at exactly `today + 2 * day` only the second seckill
 * runs.
 */
export const isRunning = ({ startTime, endTime }: Promotion) => startTime <= now() && now() < endTime

/** The running promotion of a product; a seckill goes before a discount. */
export const promotionOf = ({ id }: Product) =>
  promotions.find((promotion) => promotion.productIds.includes(id) && isRunning(promotion))

export const soldAt = (promotion: Promotion, skuId: number) =>
  luckyNumber(0, promotion.stock - 1, 'promotion-sold', promotion.id, skuId)
