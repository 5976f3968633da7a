import type { ReviewRow } from '@/api/comment-center'
import { needsLogin, paged, services } from '../service'
import { linesToReview, orderOf, orderReviews, ordersOf, storeOf, type Order, type OrderLine } from '../world'
import { goodsToReview } from './comment'

function row(order: Order, line: OrderLine): ReviewRow {
  const storeId = line.storeId ?? order.storeId
  return { ...goodsToReview(order, line), storeId, storeName: storeOf(storeId)!.name }
}

/** Lists the goods that a member can review, and the reviews that they have written. The newest come first. */
export default services({
  'GET /social-web/frontapi/mycomment/awaiting/list': needsLogin(({ query, member }) =>
    paged(
      ordersOf(member.id)
        .toSorted((a, b) => (b.doneAt ?? 0) - (a.doneAt ?? 0))
        .flatMap((order) => linesToReview(order).map((line) => row(order, line))),
      query,
    ),
  ),
  'GET /social-web/frontapi/mycomment/comment/list': needsLogin(({ query, member }) =>
    paged(
      orderReviews
        .filter(({ memberId }) => memberId === member.id)
        .toSorted((a, b) => b.createdAt - a.createdAt)
        .map(({ id, orderCode, lineId, rate, content, followUp }) => {
          const order = orderOf(orderCode)!
          const line = order.lines.find((one) => one.id === lineId)!
          return { ...row(order, line), id, rate, content, hasFollow: followUp ? 1 : 0 }
        }),
      query,
    ),
  ),
})
