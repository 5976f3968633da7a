/*
 * Joins orders, order lines, stores and reviews into a member's two review lists. Each list is
 * sorted in full before `pageResponse` cuts it, so the order holds across pages. An order without
 * `doneAt` counts as 0 and comes last.
 */
import type { ReviewRow } from '@/api/comment-center'
import { needsLogin, pageResponse, defineServices } from '../service'
import { linesToReview, orderByCode, orderReviews, ordersOf, storeById, type Order, type OrderLine } from '../world'
import { reviewGoodsRow } from './comment'

function reviewGoodsAndStoreRow(order: Order, line: OrderLine): ReviewRow {
  // A line's own store takes precedence, and the order's store applies only if the line has none.
  const storeId = line.storeId ?? order.storeId
  return { ...reviewGoodsRow(order, line), storeId, storeName: storeById(storeId)!.name }
}

/** Lists the goods that a member can review, and the reviews that they have written. The newest come first. */
export default defineServices({
  'GET /social-web/frontapi/mycomment/awaiting/list': needsLogin(({ query, member }) =>
    pageResponse(
      ordersOf(member.id)
        .toSorted((a, b) => (b.doneAt ?? 0) - (a.doneAt ?? 0))
        .flatMap((order) => linesToReview(order).map((line) => reviewGoodsAndStoreRow(order, line))),
      query,
    ),
  ),
  'GET /social-web/frontapi/mycomment/comment/list': needsLogin(({ query, member }) =>
    pageResponse(
      orderReviews
        .filter(({ memberId }) => memberId === member.id)
        .toSorted((a, b) => b.createdAt - a.createdAt)
        .map(({ id, orderCode, lineId, rate, content, followUp }) => {
          // A review holds only the order's code and the line's id, so both must still exist for
          // the goods to be shown.
          const order = orderByCode(orderCode)!
          const line = order.lines.find((one) => one.id === lineId)!
          return { ...reviewGoodsAndStoreRow(order, line), id, rate, content, hasFollow: followUp ? 1 : 0 }
        }),
      query,
    ),
  ),
})
