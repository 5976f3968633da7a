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
 * Gifts go back with the last goods of their store, unless they are returned by themselves. Only what `returns` hold has
 * gone back before: other goods may not be returnable any more, and stay.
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
    // An exchange brings others, and of a price difference the goods stay.
    .filter((record) => record.type < returnTypes.exchange && !hasComeToNothing(record) && !isChanged(record))
    .flatMap(({ returnProduct }) => returnProduct ?? [])
  const isLeft = ({ itemStatus }: OrderItem) => itemStatus !== orderStatus.cancelled
  /** Some of them may have come with another parcel. */
  const piecesOf = ({ soItemId }: OrderItem) =>
    orders
      .flatMap(({ items }) => items)
      .reduce((sum, item) => (isOf(item, soItemId) && isLeft(item) ? sum + item.productItemNum : sum), 0)
  function isKept(item: OrderItem) {
    // Money alone leaves the goods where they are, unless it was all that they have cost: then nothing can be returned.
    const uncounted = openTypes(item).length ? 0 : Infinity
    const before = returned.filter(({ soItemId }) => isOf(item, soItemId)).map((line) => returnedNum(line) || uncounted)
    const gone = before.reduce((sum, num) => sum + num, lineOf(item)?.num ?? 0)
    return isLeft(item) && gone < piecesOf(item)
  }
  return orders.flatMap(({ items }) => {
    const goods = items.filter((item) => !isGift(item))
    if (!goods.some(lineOf) || goods.some(isKept)) return []
    return items.filter((item) => isGift(item) && !lineOf(item) && isLeft(item))
  })
}
