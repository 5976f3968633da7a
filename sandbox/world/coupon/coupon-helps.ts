import { day, now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { addCoupon, couponsLeft, offerOf, type CouponOffer } from './coupons'

/** A member's friends unlock a coupon for them. */
export interface CouponHelp {
  id: number
  memberId: number
  offerId: number
  friendIds: number[]
  /** From the first invitation on. */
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

/** Those that friends have been invited to, the latest first. */
export const helpsOf = (memberId: number) =>
  couponHelps.filter((help) => help.memberId === memberId && help.endsAt).toReversed()
export const runningHelps = (memberId: number) => helpsOf(memberId).filter(isRunning)

/** The one that runs, or a new one while the member may have the coupon: nobody sees it before the first invitation. */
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

/** The last friend brings the coupon. */
export function helpWith(help: CouponHelp, friendId: number) {
  help.friendIds.push(friendId)
  if (!friendsLeft(help)) addCoupon(help.memberId, help.offerId)
}
