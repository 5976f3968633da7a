import { randomBytes } from 'node:crypto'
import { day, now } from '../tools/clock'
import { table } from '../tools/table'
import { givePoints } from '../member/accounts'
import { paymentAmount } from './order-money'
import { orderOf, orderStatus, type Order } from './orders'

/** What a paid order may be shared for: friends help its buyer to a gift, or get one themselves. */
export interface OrderOffer {
  type: 3200 | 3900
  title: string
  /** So many friends, each once. */
  friends: number
  /** In points. */
  forFriend: number
  forBuyer: number
}

const offers: (OrderOffer & { least: number })[] = [
  { type: 3900, title: '好物分你一份', least: 30, friends: 10, forFriend: 20, forBuyer: 0 },
  { type: 3200, title: '帮我助力领好礼', least: 99, friends: 3, forFriend: 5, forBuyer: 200 },
]

export const offersOf = (order: Order): OrderOffer[] =>
  order.paidAt && order.status !== orderStatus.cancelled
    ? offers.filter(({ least }) => paymentAmount(order) >= least)
    : []

export const isOfferOver = ({ paidAt = 0 }: Order) => now() > paidAt + 3 * day

/** What friends know a shared order by. It comes by luck: nobody finds others by counting. */
const orderShares = table<{ code: string; orderCode: string }>('order-shares', () => [])

function shareCodeOf({ code: orderCode }: Order) {
  let share = orderShares.find((share) => share.orderCode === orderCode)
  if (!share) orderShares.push((share = { code: randomBytes(8).toString('hex'), orderCode }))
  return share.code
}

export const sharedOrder = (code: unknown) => orderOf(orderShares.find((share) => share.code === code)?.orderCode)

/** What its page names. */
export const openOffers = (order: Order) =>
  isOfferOver(order) ? [] : offersOf(order).map(({ type }) => ({ type, orderCode: shareCodeOf(order) }))

interface OrderFriend {
  orderCode: string
  type: OrderOffer['type']
  memberId: number
}
const orderFriends = table<OrderFriend>('order-friends', () => [])

export const friendsOf = ({ code }: Order, { type }: OrderOffer) =>
  orderFriends.filter((row) => row.orderCode === code && row.type === type)

/** The last friend brings the buyer's gift. */
export function joinOffer(order: Order, offer: OrderOffer, memberId: number) {
  orderFriends.push({ orderCode: order.code, type: offer.type, memberId })
  const isComplete = friendsOf(order, offer).length === offer.friends
  givePoints(memberId, offer.forFriend, '助力奖励', order.code)
  if (isComplete) givePoints(order.memberId, offer.forBuyer, '助力奖励', order.code)
}
