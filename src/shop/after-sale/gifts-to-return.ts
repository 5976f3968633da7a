import type { ReturnRecord } from '@/api/after-sale'
import { orderStatus } from '@/api/codes/order'
import { returnTypes } from '@/api/codes/return'
import type { OrderItem, OrderRecord } from '@/api/my-order'
import { isGift } from '@/shop/goods/is-gift'
import { sameId } from '@/utils/same-id'
import { wasRefusedOrRevoked } from './refund-amounts'
import { returnedCountOf, type ReturnLine } from './return-line'
import { possibleReturnTypesOf } from './use-sell-goods'

/**
 * Returns the gifts that have to go back together with `lines`. A store's gifts have to go back if the shopper keeps
 * none of its other goods. `returns` contains the order's earlier returns.
 */
export function giftsToReturnWith(
  { orders }: Pick<OrderRecord, 'orders'>,
  lines: ReturnLine[],
  returns: ReturnRecord[],
): OrderItem[] {
  const belongsToLine = ({ soItemId }: OrderItem, id: unknown) => sameId(soItemId, id)
  const findReturnLine = (item: OrderItem) => lines.find(({ goods }) => belongsToLine(item, goods.id))
  const isBeingChanged = ({ id }: ReturnRecord) => lines.some(({ record }) => record && sameId(record.id, id))
  const returned = returns
    // Leaves out exchanges and price adjustments, since the shopper still has goods after them.
    .filter((record) => record.type < returnTypes.exchange && !wasRefusedOrRevoked(record) && !isBeingChanged(record))
    .flatMap(({ returnProduct }) => returnProduct ?? [])
  const isNotCancelled = ({ itemStatus }: OrderItem) => itemStatus !== orderStatus.cancelled
  /** Returns the number of pieces of an order line in all parcels, without cancelled ones. */
  const pieceCountOf = ({ soItemId }: OrderItem) =>
    orders
      .flatMap(({ items }) => items)
      .reduce(
        (sum, item) => (belongsToLine(item, soItemId) && isNotCancelled(item) ? sum + item.productItemNum : sum),
        0,
      )
  function isPartlyKept(item: OrderItem) {
    // The record of a refund without a return contains 0 pieces. If nothing more can be returned, the refund was a full
    // one, and all pieces count as returned.
    const countOfRefund = possibleReturnTypesOf(item).length ? 0 : Infinity
    const earlierCounts = returned
      .filter(({ soItemId }) => belongsToLine(item, soItemId))
      .map((line) => returnedCountOf(line) || countOfRefund)
    const returnedCount = earlierCounts.reduce((sum, num) => sum + num, findReturnLine(item)?.num ?? 0)
    return isNotCancelled(item) && returnedCount < pieceCountOf(item)
  }
  return orders.flatMap(({ items }) => {
    const goods = items.filter((item) => !isGift(item))
    if (!goods.some(findReturnLine) || goods.some(isPartlyKept)) return []
    return items.filter((item) => isGift(item) && !findReturnLine(item) && isNotCancelled(item))
  })
}
