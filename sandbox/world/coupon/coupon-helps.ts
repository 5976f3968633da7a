import { day, now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { addCoupon, couponsLeft, offerOf, type CouponOffer } from './coupons'

/** Member's request for help: once enough friends have helped, the member receives the coupon. */
export interface CouponHelp {
  id: number
  memberId: number
  offerId: number
  friendIds: number[]
  /** Latest time at which friends can help. Missing until the app has requested a link for them. */
  endsAt?: number
}

const life = day

export const couponHelps = table<CouponHelp>('coupon-helps', () => [])

export const friendsLeft = ({ offerId, friendIds }: CouponHelp) =>
  Math.max(0, (offerOf(offerId)!.helpers ?? 1) - friendIds.length)

export const helpStatuses = { running: 1, succeeded: 2, failed: 3 } as const
export function helpStatus(help: CouponHelp) {
  if (!friendsLeft(help)) return helpStatuses.succeeded
  return help.endsAt && help.endsAt <= now() ? helpStatuses.failed : helpStatuses.running
}
const isRunning = (help: CouponHelp) => helpStatus(help) === helpStatuses.running

/** Returns the member's requests for help, newest first. Those without a link for friends are left out. */
export const helpsOf = (memberId: number) =>
  couponHelps.filter((help) => help.memberId === memberId && help.endsAt).toReversed()
export const runningHelps = (memberId: number) => helpsOf(memberId).filter(isRunning)

/**
 * Returns the member's latest request for help with this coupon. If there is none, or if it has ended and the member
 * can still receive the coupon, a new request is created. Lists don't show it before the app has requested a link for
 * friends.
 */
export function helpFor(memberId: number, offer: CouponOffer) {
  const latest = couponHelps.findLast((help) => help.memberId === memberId && help.offerId === offer.id)
  if (latest && (isRunning(latest) || !couponsLeft(offer, memberId))) return latest
  const help: CouponHelp = { id: nextId(couponHelps), memberId, offerId: offer.id, friendIds: [] }
  couponHelps.push(help)
  return help
}

export function startHelp(help: CouponHelp) {
  help.endsAt ??= Math.min(now() + life, offerOf(help.offerId)!.endTime)
}

/** Counts a friend's help. The last friend who is needed brings the member the coupon. */
export function helpWith(help: CouponHelp, friendId: number) {
  help.friendIds.push(friendId)
  if (!friendsLeft(help)) addCoupon(help.memberId, help.offerId)
}
