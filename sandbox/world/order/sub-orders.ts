import { orderSource } from '@/api/codes/order'
import { goodsKinds } from '@/api/codes/product'
import { HermesType } from '@/api/codes/promotion'
import { productAndSkuById } from '../goods/goods'
import { isCardLine } from './bought-cards'
import { isLineReturnedOrRefunded } from './order-money'
import type { Order, OrderLine, SubOrder } from './orders'

/** Whether the goods were scanned and paid in a store. The buyer has taken them along. */
export const isScanAndGoOrder = ({ source }: Order) => source === orderSource.scanAndGo

/** Delivery methods by the numbers that the app knows. Without such a number, a parcel service sends the goods. */
export const deliveryMethodIds = { byRider: 22, inStore: 50 } as const

/**
 * Returns a store's sub-order. If a faulty order has none, returns its first sub-order, so that the order doesn't break
 * whole lists.
 */
export const findSubOrder = ({ parts }: Order, storeId: number) =>
  parts.find((subOrder) => subOrder.storeId === storeId) ?? parts[0]
export const subOrderOfLine = (order: Order, { storeId = order.storeId }: OrderLine) => findSubOrder(order, storeId)
export const linesOfSubOrder = (order: Order, subOrder: SubOrder) =>
  order.lines.filter((line) => subOrderOfLine(order, line) === subOrder)

export const isServiceLine = ({ productId }: Pick<OrderLine, 'productId'>) =>
  productAndSkuById(productId)?.product.kind === goodsKinds.service

/**
 * Whether an order line is never sent, such as scanned goods, cards and services. Gifts and add-ons are handed over in
 * the store, too, if the store has nothing else to send.
 */
export const isNeverSent = (order: Order, line: OrderLine) =>
  isScanAndGoOrder(order) ||
  isCardLine(line) ||
  isServiceLine(line) ||
  (!!line.addedAs &&
    linesOfSubOrder(order, subOrderOfLine(order, line)).every((other) => other.addedAs || isServiceLine(other)))

/**
 * Whether everything in this sub-order was refunded or returned. Gifts are ignored, since they go back with their
 * goods.
 */
export const isSubOrderReturnedOrRefunded = (order: Order, subOrder: SubOrder) =>
  linesOfSubOrder(order, subOrder).every(
    (line) => line.addedAs === HermesType.gift || isLineReturnedOrRefunded(order, line),
  )

/**
 * Whether the goods are delivered to the buyer's address. Other goods are collected by the buyer, or are never sent.
 */
export const needsHomeDelivery = (order: Order, line: OrderLine) =>
  !subOrderOfLine(order, line).pickupPoint && !isNeverSent(order, line)

export const homeDeliverySubOrdersOf = (order: Order) =>
  order.parts.filter((subOrder) => linesOfSubOrder(order, subOrder).some((line) => needsHomeDelivery(order, line)))

/** Returns the sub-orders whose receipt the buyer can confirm. */
export const subOrdersToReceive = (order: Order) =>
  homeDeliverySubOrdersOf(order).filter(
    (subOrder) => subOrder.sentAt && !subOrder.receivedAt && !isSubOrderReturnedOrRefunded(order, subOrder),
  )
