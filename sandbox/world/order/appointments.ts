import { day, now } from '../tools/clock'
import { isServiceLine } from './sub-orders'
import type { Order, OrderLine } from './orders'
import { linesToCollect } from './pickup-codes'

export const canChangeServiceTime = (order: Order) => linesToCollect(order).some(isServiceLine)

/**
 * Returns the time until which the buyer can use a service, 90 days after the payment. Before the payment, it is 90
 * days from now. `undefined` for goods.
 */
export const serviceUsableUntil = ({ paidAt = now() }: Pick<Order, 'paidAt'>, line: Pick<OrderLine, 'productId'>) =>
  isServiceLine(line) ? paidAt + 90 * day : undefined
