import type { Product } from '../goods/goods'
import { exchangeLimitOf } from '../goods/points'
import { totalNum } from '../tools/money'
import { keptAmount } from './order-money'
import { ordersOf } from './orders'

/** How many pieces of goods the member may still have for points; nothing where there is no limit. */
export function exchangesLeft(product: Product, memberId = 0) {
  const limit = exchangeLimitOf(product)
  if (!limit) return undefined
  const lines = ordersOf(memberId).flatMap(({ pointsPrice, cancelledAt, lines }) =>
    pointsPrice && !cancelledAt ? lines.filter(({ productId }) => productId === product.id) : [],
  )
  return Math.max(0, limit - totalNum(lines))
}

/** In yuan: what the member has paid for goods that were received and kept. */
export function spentOnReceived(memberId: number) {
  const done = ordersOf(memberId).filter(({ doneAt, cancelledAt }) => doneAt && !cancelledAt)
  return keptAmount(done)
}
