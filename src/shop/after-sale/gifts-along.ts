import type { OrderItem, OrderRecord } from '@/api/my-order'
import { orderStatus } from '@/api/order-status'
import { isGift } from '@/shop/goods/is-gift'
import type { ReturnLine } from './return-line'

/** Gifts go back with the last goods of their store, unless they are returned by themselves. */
export function giftsAlong({ orders }: Pick<OrderRecord, 'orders'>, lines: ReturnLine[]): OrderItem[] {
  const lineOf = ({ soItemId }: OrderItem) => lines.find(({ goods }) => String(goods.id) === String(soItemId))
  /** What can't be returned any more has gone back already. */
  function isKept(item: OrderItem) {
    const line = lineOf(item)
    return line ? line.num < line.goods.availableReturnProductItemNum : !!item.supportedReturnTypes?.length
  }
  return orders.flatMap(({ items }) => {
    const goods = items.filter((item) => !isGift(item))
    if (!goods.some(lineOf) || goods.some(isKept)) return []
    return items.filter((item) => isGift(item) && !lineOf(item) && item.itemStatus !== orderStatus.cancelled)
  })
}
