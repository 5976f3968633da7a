import { HermesType } from '@/api/codes/promotion'
import type { ReviewMedium } from '@/api/comment'
import { addTransactionsIfCovered } from '../member/accounts'
import { day, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'
import { isLineReturnedOrRefunded } from './order-money'
import { orders, orderStatus, type Order, type OrderLine } from './orders'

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
  /** Whether the review shows the member's name and picture. */
  isNamed: boolean
  createdAt: number
  /** Whether the staff has yet to check the review. Only its author sees an unchecked review. */
  isHeld: boolean
  followUp?: { content: string; media: ReviewMedium[]; createdAt: number; isHeld: boolean }
  reply?: string
}

const demoTexts = [
  '用了一阵子才来评价，和描述的一样，包装也仔细，会再来买。',
  '第二次买了，还是一样好，家里人都喜欢。',
  '性价比不错，比在楼下超市买划算。',
  '下单第二天就到，打开没有破损，客服回复也快。',
  '趁活动囤的，日期新鲜，收到就拍照发群里了。',
  '质量没问题，细节处理得很用心，推荐。',
  '送朋友的，她很满意，说包装拿得出手。',
]
const demoGrumble = { rate: 3, content: '东西还可以，就是快递慢了两天。' }

/** Returns the demo member's reviews. They cover all completed orders except for those of the last 20 days. */
function demoReviews(): OrderReview[] {
  const reviews = orders
    .filter(
      ({ memberId, status, createdAt }) =>
        memberId === 10001 && status === orderStatus.done && createdAt < now() - 20 * day,
    )
    .toSorted((a, b) => b.createdAt - a.createdAt)
    .flatMap((order) => order.lines.map((line) => ({ order, line })))
    .map(({ order, line }, index) => ({
      id: index + 1,
      memberId: order.memberId,
      orderCode: order.code,
      lineId: line.id,
      productId: line.productId,
      skuId: line.skuId,
      rate: index % 4 ? 5 : 4,
      content: demoTexts[index % demoTexts.length],
      ...(index % 11 === 5 && demoGrumble),
      media: index % 5 === 1 ? [{ type: 'img' as const, url: line.picture }] : [],
      isNamed: true,
      createdAt: order.doneAt! + day,
      isHeld: false,
      ...(index % 9 === 1 && {
        followUp: {
          content: '追评：家人也说好，已经回购。',
          media: [],
          createdAt: order.doneAt! + 6 * day,
          isHeld: false,
        },
        reply: '谢谢您的喜欢，期待再次光临~',
      }),
    }))
  for (const review of reviews) rewardReview(review)
  return reviews
}

/** Gives the author of a published review 20 points, if it has a picture or film and more than 15 characters. */
export function rewardReview({ memberId, orderCode, content, media, createdAt }: OrderReview, time = createdAt) {
  if (content.length <= 15 || !media.length) return
  addTransactionsIfCovered({
    memberId,
    account: 'points',
    move: 'earn',
    amount: 20,
    reason: '评价奖励',
    orderCode,
    time,
  })
}

export const orderReviews = table<OrderReview>('order-reviews', demoReviews)

/** Returns the order lines that the buyer can still review. Gifts and returned goods are left out. */
export const linesToReview = (order: Order): OrderLine[] =>
  order.status === orderStatus.done
    ? order.lines.filter(
        (line) =>
          line.addedAs !== HermesType.gift &&
          !isLineReturnedOrRefunded(order, line) &&
          !orderReviews.some(({ orderCode, lineId }) => orderCode === order.code && lineId === line.id),
      )
    : []

/** Saves the staff's decision about a review or its follow-up: the text is published, or deleted. */
export function decideOnReview(review: OrderReview, isApproved: boolean) {
  const { isHeld, followUp } = review
  if (!isApproved && isHeld) dropRows(orderReviews, (row) => row === review)
  else if (!isApproved) review.followUp = undefined
  else if (isHeld) {
    review.isHeld = false
    rewardReview(review, now())
  } else if (followUp) followUp.isHeld = false
}
