import type { ReturnRecord } from '@/api/after-sale'
import { orderStatus } from '@/api/codes/order'
import { returnTypes } from '@/api/codes/return'
import type { OrderItem, OrderRecord } from '@/api/my-order'
import { isGift } from '@/shop/goods/is-gift'
import { sameId } from '@/utils/same-id'
import { hasComeToNothing } from './refund-sums'
import { returnedNum, type ReturnLine } from './return-line'
import { openTypes } from './use-sell-goods'

/**
 * Returns the gifts that have to be returned together with `lines`. Gifts have to be returned when the shopper returns
 * the last goods of a store's order. Gifts that are in `lines` themselves are left out.
 * `returns` are the order's earlier returns. Goods that are neither in `lines` nor in `returns` count as kept, even if
 * they can't be returned any more.
 */
export function giftsAlong(
  { orders }: Pick<OrderRecord, 'orders'>,
  lines: ReturnLine[],
  returns: ReturnRecord[],
): OrderItem[] {
  const isOf = ({ soItemId }: OrderItem, id: unknown) => sameId(soItemId, id)
  const lineOf = (item: OrderItem) => lines.find(({ goods }) => isOf(item, goods.id))
  const isChanged = ({ id }: ReturnRecord) => lines.some(({ record }) => record && sameId(record.id, id))
  const returned = returns
    // After an exchange, the shopper has new goods. After a price adjustment, the shopper still has the old ones.
    .filter((record) => record.type < returnTypes.exchange && !hasComeToNothing(record) && !isChanged(record))
    .flatMap(({ returnProduct }) => returnProduct ?? [])
  const isLeft = ({ itemStatus }: OrderItem) => itemStatus !== orderStatus.cancelled
  /** Returns the number of pieces of an order line in all parcels, without cancelled ones. */
  const piecesOf = ({ soItemId }: OrderItem) =>
    orders
      .flatMap(({ items }) => items)
      .reduce((sum, item) => (isOf(item, soItemId) && isLeft(item) ? sum + item.productItemNum : sum), 0)
  function keepsPieces(item: OrderItem) {
    // A refund without a return has 0 pieces, since the shopper keeps the goods. If nothing more can be returned, the
    // refund covered the full price: then all pieces count as returned.
    const uncounted = openTypes(item).length ? 0 : Infinity
    const before = returned.filter(({ soItemId }) => isOf(item, soItemId)).map((line) => returnedNum(line) || uncounted)
    const returnedCount = before.reduce((sum, num) => sum + num, lineOf(item)?.num ?? 0)
    return isLeft(item) && returnedCount < piecesOf(item)
  }
  return orders.flatMap(({ items }) => {
    const goods = items.filter((item) => !isGift(item))
    if (!goods.some(lineOf) || goods.some(keepsPieces)) return []
    return items.filter((item) => isGift(item) && !lineOf(item) && isLeft(item))
  })
}
