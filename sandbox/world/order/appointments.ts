import { day, now } from '../tools/clock'
import { isServiceLine } from './order-parts'
import type { Order, OrderLine } from './orders'
import { linesToCollect } from './pickup-codes'

export const canChangeTime = (order: Order) => linesToCollect(order).some(isServiceLine)

/** What was bought can be used so long. */
export const usableUntil = ({ paidAt = now() }: Pick<Order, 'paidAt'>, line: Pick<OrderLine, 'productId'>) =>
  isServiceLine(line) ? paidAt + 90 * day : undefined
