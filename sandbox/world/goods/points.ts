import { roundYuan } from '../tools/money'
import { products, type Product } from './goods'
import { luck } from '../tools/luck'

interface PointsPrice {
  point: number
  /** Cash on top of the points. */
  amount: number
}

const pointsPerYuan = 25

/** What the points mall asks for a product; nothing for goods that it doesn't have. */
export function pointsPriceOf({ id, tone, skus: [{ price }] }: Product): PointsPrice | undefined {
  if (price > 700 || tone === 'fruit' || tone === 'fresh' || luck('points-mall', id) > 0.35) return undefined
  // Dear goods cost some cash too.
  const share = price <= 50 ? 1 : 50 / price
  const point = Math.ceil((price * share * pointsPerYuan) / 50) * 50
  return { point, amount: share < 1 ? roundYuan(Math.floor(price * (1 - share) * 0.9)) : 0 }
}

export const pointsGoods = () => products.filter((product) => pointsPriceOf(product))

/** How many pieces of it a member may have for points. */
export const exchangeLimitOf = ({ name }: Product) => (name.endsWith('72%黑巧克力') ? 2 : undefined)

/** Pieces of the last month that were paid with points. */
export const pointsSales = ({ monthlySales }: Product) => Math.ceil(monthlySales / 30)
