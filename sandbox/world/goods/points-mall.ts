import { roundYuan } from '../tools/money'
import { products, type Product } from './goods'
import { seededRandom } from '../tools/seeded-random'

interface PointsPrice {
  point: number
  /** Price in yuan that is paid in addition to the points. */
  amount: number
}

const pointsPerYuan = 25

/** Returns the product's price in the points mall, or `undefined` if it isn't sold there. */
export function pointsPriceOf({ id, tone, skus: [{ price }] }: Product): PointsPrice | undefined {
  if (price > 700 || tone === 'fruit' || tone === 'fresh' || seededRandom('points-mall', id) > 0.35) return undefined
  // Products for more than 50 yuan cost some money in addition to the points.
  const share = price <= 50 ? 1 : 50 / price
  const point = Math.ceil((price * share * pointsPerYuan) / 50) * 50
  return { point, amount: share < 1 ? roundYuan(Math.floor(price * (1 - share) * 0.9)) : 0 }
}

export const pointsMallProducts = () => products.filter((product) => pointsPriceOf(product))

/** Returns how many pieces a member can buy for points, or `undefined` if there is no limit. */
export const pointsPurchaseLimitOf = ({ name }: Product) => (name.endsWith('72%黑巧克力') ? 2 : undefined)

export const monthlySalesForPointsOf = ({ monthlySales }: Product) => Math.ceil(monthlySales / 30)
