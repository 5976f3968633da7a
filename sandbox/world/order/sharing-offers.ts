import { randomBytes } from 'node:crypto'
import { orderSharingOffers } from '@/api/codes/order'
import type { CodeOf } from '@/api/types'
import { day, now } from '../tools/clock'
import { table } from '../tools/table'
import { givePoints } from '../member/accounts'
import { paymentYuan } from './order-money'
import { orderByCode, orderStatus, type Order } from './orders'

/**
 * Reward for sharing a paid order. `help`: the buyer gets points once all `friends` have taken part, and each friend
 * gets a few. `gift`: only the friends get points.
 */
export interface SharingOffer {
  type: CodeOf<typeof orderSharingOffers>
  title: string
  /** Number of friends who can take part, each once. */
  friends: number
  /** Points for each friend. */
  forFriend: number
  /** Points for the buyer, once all `friends` have taken part. */
  forBuyer: number
}

const sharingOffers: (SharingOffer & { least: number })[] = [
  { type: orderSharingOffers.gift, title: '好物分你一份', least: 30, friends: 10, forFriend: 20, forBuyer: 0 },
  { type: orderSharingOffers.help, title: '帮我助力领好礼', least: 99, friends: 3, forFriend: 5, forBuyer: 200 },
]

export const sharingOffersOf = (order: Order): SharingOffer[] =>
  order.paidAt && order.status !== orderStatus.cancelled
    ? sharingOffers.filter(({ least }) => paymentYuan(order) >= least)
    : []

export const areSharingOffersOver = ({ paidAt = 0 }: Order) => now() > paidAt + 3 * day

/** Codes under which friends find a shared order. They are random, so that nobody can guess those of other orders. */
const orderShares = table<{ code: string; orderCode: string }>('order-shares', () => [])

function orderShareCodeOf({ code: orderCode }: Order) {
  let share = orderShares.find((share) => share.orderCode === orderCode)
  if (!share) orderShares.push((share = { code: randomBytes(8).toString('hex'), orderCode }))
  return share.code
}

export const orderByShareCode = (code: unknown) =>
  orderByCode(orderShares.find((share) => share.code === code)?.orderCode)

/**
 * Returns the rewards for which the order can still be shared. They are shown on the order's page, and on the pages
 * after its payment and its receipt.
 */
export const openSharingOffersOf = (order: Order) =>
  areSharingOffersOver(order)
    ? []
    : sharingOffersOf(order).map(({ type }) => ({ type, orderCode: orderShareCodeOf(order) }))

interface OfferParticipant {
  orderCode: string
  type: SharingOffer['type']
  memberId: number
}
const offerParticipants = table<OfferParticipant>('order-friends', () => [])

export const offerParticipantsOf = ({ code }: Order, { type }: SharingOffer) =>
  offerParticipants.filter((row) => row.orderCode === code && row.type === type)

/** Counts a friend who takes part and gives the friend points. With the last friend, the buyer gets points, too. */
export function joinSharingOffer(order: Order, offer: SharingOffer, memberId: number) {
  offerParticipants.push({ orderCode: order.code, type: offer.type, memberId })
  const isComplete = offerParticipantsOf(order, offer).length === offer.friends
  givePoints(memberId, offer.forFriend, '助力奖励', order.code)
  if (isComplete) givePoints(order.memberId, offer.forBuyer, '助力奖励', order.code)
}
