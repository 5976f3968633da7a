import { orderSource } from '@/api/codes/order'
import { goodsKinds } from '@/api/codes/product'
import { HermesType } from '@/api/codes/promotion'
import { goodsOf } from '../goods/goods'
import { isCardLine } from './bought-cards'
import { isGivenBack } from './order-money'
import type { Order, OrderLine, OrderPart } from './orders'

/** Whether the goods were scanned and paid in a store. The buyer has taken them along. */
export const isScanAndGoOrder = ({ source }: Order) => source === orderSource.scanAndGo

/** Delivery methods by the numbers that the app knows. Without such a number, a parcel service sends the goods. */
export const deliveryIds = { byRider: 22, inStore: 50 } as const

/**
 * Returns a store's part of the order. If the store has none, the first part is returned, so that one faulty order
 * doesn't break all lists.
 */
export const partOfStore = ({ parts }: Order, storeId: number) =>
  parts.find((part) => part.storeId === storeId) ?? parts[0]
export const partOfLine = (order: Order, { storeId = order.storeId }: OrderLine) => partOfStore(order, storeId)
export const linesOfPart = (order: Order, part: OrderPart) =>
  order.lines.filter((line) => partOfLine(order, line) === part)

export const isServiceLine = ({ productId }: Pick<OrderLine, 'productId'>) =>
  goodsOf(productId)?.product.kind === goodsKinds.service

/**
 * Whether an order line is never sent. This applies to scanned goods, cards and services. Gifts and add-ons are handed
 * over in the store, too, if it has no other goods to send.
 */
export const isNeverSent = (order: Order, line: OrderLine) =>
  isScanAndGoOrder(order) ||
  isCardLine(line) ||
  isServiceLine(line) ||
  (!!line.addedAs &&
    linesOfPart(order, partOfLine(order, line)).every((other) => other.addedAs || isServiceLine(other)))

/** Whether everything in this part was refunded or returned. Gifts are ignored, since they go back with their goods. */
export const isPaidBack = (order: Order, part: OrderPart) =>
  linesOfPart(order, part).every((line) => line.addedAs === HermesType.gift || isGivenBack(order, line))

/**
 * Whether the goods are delivered to the buyer's address. Other goods are collected by the buyer, or are never sent.
 */
export const isBrought = (order: Order, line: OrderLine) =>
  !partOfLine(order, line).pickupPoint && !isNeverSent(order, line)

export const broughtParts = (order: Order) =>
  order.parts.filter((part) => linesOfPart(order, part).some((line) => isBrought(order, line)))

/** Returns the parts of the order whose receipt the buyer can confirm. */
export const partsToReceive = (order: Order) =>
  broughtParts(order).filter((part) => part.sentAt && !part.receivedAt && !isPaidBack(order, part))
