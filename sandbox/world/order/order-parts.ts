import { orderSource } from '@/api/codes/order'
import { goodsKinds } from '@/api/codes/product'
import { HermesType } from '@/api/codes/promotion'
import { goodsOf } from '../goods/goods'
import { isCardLine } from './bought-cards'
import { isGivenBack } from './order-money'
import type { Order, OrderLine, OrderPart } from './orders'

/** What was scanned in a store has left it with its buyer. */
export const isTakenAtOnce = ({ source }: Order) => source === orderSource.scanAndGo

/** How the goods come, as the app numbers it; else a carrier brings them. */
export const deliveryIds = { byRider: 22, inStore: 50 } as const

/** A store that has no share of the order would else stop everybody who reads the orders. */
export const partOfStore = ({ parts }: Order, storeId: number) =>
  parts.find((part) => part.storeId === storeId) ?? parts[0]
export const partOfLine = (order: Order, { storeId = order.storeId }: OrderLine) => partOfStore(order, storeId)
export const linesOfPart = (order: Order, part: OrderPart) =>
  order.lines.filter((line) => partOfLine(order, line) === part)

export const isServiceLine = ({ productId }: Pick<OrderLine, 'productId'>) =>
  goodsOf(productId)?.product.kind === goodsKinds.service

/** A service is had in the store. What comes along with services alone is handed over there. */
export const isNeverSent = (order: Order, line: OrderLine) =>
  isTakenAtOnce(order) ||
  isCardLine(line) ||
  isServiceLine(line) ||
  (!!line.addedAs &&
    linesOfPart(order, partOfLine(order, line)).every((other) => other.addedAs || isServiceLine(other)))

/** Nothing of it was kept. Gifts count with their goods. */
export const isPaidBack = (order: Order, part: OrderPart) =>
  linesOfPart(order, part).every((line) => line.addedAs === HermesType.gift || isGivenBack(order, line))

/** To the buyer's address; all else waits for them somewhere. */
export const isBrought = (order: Order, line: OrderLine) =>
  !partOfLine(order, line).pickupPoint && !isNeverSent(order, line)

export const broughtParts = (order: Order) =>
  order.parts.filter((part) => linesOfPart(order, part).some((line) => isBrought(order, line)))

/** What the buyer can say they have got. */
export const partsToReceive = (order: Order) =>
  broughtParts(order).filter((part) => part.sentAt && !part.receivedAt && !isPaidBack(order, part))
