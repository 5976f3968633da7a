import type { ReviewMedium } from '@/api/comment'
import { day, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'
import { orders, orderStatus, type Order, type OrderLine } from './orders'

/** What a member says about one line of an order. */
export interface OrderReview {
  id: number
  memberId: number
  orderCode: string
  lineId: number
  productId: number
  skuId: number
  rate: number
  content: string
  media: ReviewMedium[]
  /** With the member's name and picture. */
  isNamed: boolean
  createdAt: number
  /** Nobody else sees it until the staff has read it. */
  isHeld: boolean
  followUp?: { content: string; media: ReviewMedium[]; createdAt: number; isHeld: boolean }
  reply?: string
}

const demoTexts = [
  { rate: 5, content: '用了一阵子才来评价，做工和手感都很好，包装也仔细，会再来买。' },
  { rate: 4, content: '东西不错，就是快递晚了一天，客服回复很快。' },
]

/** The demo member has reviewed the older orders; the latest ones still wait. */
function demoReviews(): OrderReview[] {
  const old = orders.filter(
    ({ memberId, status, createdAt }) =>
      memberId === 10001 && status === orderStatus.done && createdAt < now() - 20 * day,
  )
  return old
    .flatMap((order) => order.lines.map((line) => ({ order, line })))
    .map(({ order, line }, place) => ({
      id: place + 1,
      memberId: order.memberId,
      orderCode: order.code,
      lineId: line.id,
      productId: line.productId,
      skuId: line.skuId,
      ...demoTexts[place % demoTexts.length],
      media: place ? [] : [{ type: 'img', url: line.picture }],
      isNamed: true,
      createdAt: order.doneAt! + day,
      isHeld: false,
      ...(!place && {
        followUp: {
          content: '追评：家人也说好，已经回购。',
          media: [],
          createdAt: order.doneAt! + 6 * day,
          isHeld: false,
        },
        reply: '谢谢您的喜欢，期待再次光临~',
      }),
    }))
}

export const orderReviews = table<OrderReview>('order-reviews', demoReviews, { isKept: true })

/** Gifts aren't judged. */
export const linesToReview = ({ code, status, lines }: Order): OrderLine[] =>
  status === orderStatus.done
    ? lines.filter(
        ({ id, addedAs }) =>
          addedAs !== 1800 && !orderReviews.some((review) => review.orderCode === code && review.lineId === id),
      )
    : []

/** Publishes what is held of it, or takes that away. */
export function judgeReview(review: OrderReview, isFine: boolean) {
  const { isHeld, followUp } = review
  if (!isFine && isHeld) dropRows(orderReviews, (row) => row === review)
  else if (!isFine) review.followUp = undefined
  else if (isHeld) review.isHeld = false
  else if (followUp) followUp.isHeld = false
}
