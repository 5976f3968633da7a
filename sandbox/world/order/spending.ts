import { toCents } from '../goods/goods'
import { paymentAmount } from './order-money'
import { ordersOf } from './orders'

/** In yuan: what the member has paid for goods that were received and kept. */
export function spendingOf(memberId: number) {
  const done = ordersOf(memberId).filter(({ doneAt, cancelledAt }) => doneAt && !cancelledAt)
  return toCents(done.reduce((sum, order) => sum + paymentAmount(order) - (order.refunded ?? 0) / 100, 0))
}
