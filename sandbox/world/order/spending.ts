import type { Product } from '../goods/goods'
import { pointsPurchaseLimitOf } from '../goods/points-mall'
import { totalPieces } from '../tools/money'
import { netRevenueOf } from './order-money'
import { ordersOf } from './orders'

/** Returns how many pieces of a product the member can still buy for points, or `undefined` if there is no limit. */
export function pointsPurchasesLeft(product: Product, memberId = 0) {
  const limit = pointsPurchaseLimitOf(product)
  if (!limit) return undefined
  const lines = ordersOf(memberId).flatMap(({ pointsPrice, cancelledAt, lines }) =>
    pointsPrice && !cancelledAt ? lines.filter(({ productId }) => productId === product.id) : [],
  )
  return Math.max(0, limit - totalPieces(lines))
}

/** Returns the amount in yuan that the member has paid for completed orders in money, minus refunds. */
export function moneySpentOnCompletedOrders(memberId: number) {
  const done = ordersOf(memberId).filter(({ doneAt, cancelledAt }) => doneAt && !cancelledAt)
  return netRevenueOf(done)
}
