import { orderSource } from '@/api/codes/order'
import { goodsKinds } from '@/api/codes/product'
import { HermesType } from '@/api/codes/promotion'
import { productAndSkuById } from '../goods/goods'
import { isCardLine } from './bought-cards'
import { isLineReturnedOrRefunded } from './order-money'
import type { Order, OrderLine, StorePart } from './orders'

/** Whether the goods were scanned and paid in a store. The buyer has taken them along. */
export const isScanAndGoOrder = ({ source }: Order) => source === orderSource.scanAndGo

/** Delivery methods by the numbers that the app knows. Without such a number, a parcel service sends the goods. */
export const deliveryMethodIds = { byRider: 22, inStore: 50 } as const

/**
 * Returns a store's part of the order. If the store has none, the first part is returned, so that one faulty order
 * doesn't break all lists.
 */
export const findStorePart = ({ parts }: Order, storeId: number) =>
  parts.find((part) => part.storeId === storeId) ?? parts[0]
export const storePartOfLine = (order: Order, { storeId = order.storeId }: OrderLine) => findStorePart(order, storeId)
export const linesOfStorePart = (order: Order, part: StorePart) =>
  order.lines.filter((line) => storePartOfLine(order, line) === part)

export const isServiceLine = ({ productId }: Pick<OrderLine, 'productId'>) =>
  productAndSkuById(productId)?.product.kind === goodsKinds.service

/**
 * Whether an order line is never sent. This applies to scanned goods, cards and services. Gifts and add-ons are handed
 * over in the store, too, if it has no other goods to send.
 */
export const isNeverSent = (order: Order, line: OrderLine) =>
  isScanAndGoOrder(order) ||
  isCardLine(line) ||
  isServiceLine(line) ||
  (!!line.addedAs &&
    linesOfStorePart(order, storePartOfLine(order, line)).every((other) => other.addedAs || isServiceLine(other)))

/** Whether everything in this part was refunded or returned. Gifts are ignored, since they go back with their goods. */
export const isPartReturnedOrRefunded = (order: Order, part: StorePart) =>
  linesOfStorePart(order, part).every(
    (line) => line.addedAs === HermesType.gift || isLineReturnedOrRefunded(order, line),
  )

/**
 * Whether the goods are delivered to the buyer's address. Other goods are collected by the buyer, or are never sent.
 */
export const needsHomeDelivery = (order: Order, line: OrderLine) =>
  !storePartOfLine(order, line).pickupPoint && !isNeverSent(order, line)

export const homeDeliveryPartsOf = (order: Order) =>
  order.parts.filter((part) => linesOfStorePart(order, part).some((line) => needsHomeDelivery(order, line)))

/** Returns the parts of the order whose receipt the buyer can confirm. */
export const partsToReceive = (order: Order) =>
  homeDeliveryPartsOf(order).filter((part) => part.sentAt && !part.receivedAt && !isPartReturnedOrRefunded(order, part))
