import { goodsOf } from '../goods/goods'
import { day, now } from '../tools/clock'
import { isCardLine } from './bought-cards'
import { orderStatus, type Order, type OrderLine } from './orders'

const service = 35

const isService = ({ productId }: OrderLine) => goodsOf(productId)?.product.kind === service
/** Nothing of it is sent or handed over. */
export const isVisit = ({ lines }: Order) => lines.every((line) => isService(line) || isCardLine(line))

export const canChangeTime = ({ status, lines }: Order) =>
  status === orderStatus.toReceive && lines.some((line) => isService(line))

/** What was bought can be used so long. */
export const usableUntil = ({ paidAt = now() }: Order, line: OrderLine) =>
  isService(line) ? paidAt + 90 * day : undefined
