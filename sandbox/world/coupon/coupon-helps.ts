import { day, now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { addMemberCoupon, receivableCouponCount, couponOfferById, type CouponOffer } from './coupons'

/** Member's request for help: once enough friends have helped, the member receives the coupon. */
export interface CouponHelpRequest {
  id: number
  memberId: number
  offerId: number
  friendIds: number[]
  /** Latest time at which friends can help. Missing until the app has requested a link for them. */
  endsAt?: number
}

const helpPeriod = day

export const couponHelpRequests = table<CouponHelpRequest>('coupon-helps', () => [])

export const missingHelperCount = ({ offerId, friendIds }: CouponHelpRequest) =>
  Math.max(0, (couponOfferById(offerId)!.helpers ?? 1) - friendIds.length)

export const couponHelpStatuses = { running: 1, succeeded: 2, failed: 3 } as const
export function couponHelpStatusOf(help: CouponHelpRequest) {
  if (!missingHelperCount(help)) return couponHelpStatuses.succeeded
  return help.endsAt && help.endsAt <= now() ? couponHelpStatuses.failed : couponHelpStatuses.running
}
const isCouponHelpRunning = (help: CouponHelpRequest) => couponHelpStatusOf(help) === couponHelpStatuses.running

/** Returns the member's requests for help, newest first. Those without a link for friends are left out. */
export const couponHelpRequestsOf = (memberId: number) =>
  couponHelpRequests.filter((help) => help.memberId === memberId && help.endsAt).toReversed()
export const runningCouponHelpRequestsOf = (memberId: number) =>
  couponHelpRequestsOf(memberId).filter(isCouponHelpRunning)

/**
 * Returns the member's latest request for help with this coupon. If there is none, or if it has ended and the member
 * can still receive the coupon, a new request is created.
 */
export function findOrAddCouponHelpRequest(memberId: number, offer: CouponOffer) {
  const latest = couponHelpRequests.findLast((help) => help.memberId === memberId && help.offerId === offer.id)
  if (latest && (isCouponHelpRunning(latest) || !receivableCouponCount(offer, memberId))) return latest
  const help: CouponHelpRequest = { id: nextId(couponHelpRequests), memberId, offerId: offer.id, friendIds: [] }
  couponHelpRequests.push(help)
  return help
}

export function startCouponHelpPeriod(help: CouponHelpRequest) {
  help.endsAt ??= Math.min(now() + helpPeriod, couponOfferById(help.offerId)!.endTime)
}

/** Counts a friend's help. Once enough friends have helped, the member receives the coupon. */
export function addFriendHelpForCoupon(help: CouponHelpRequest, friendId: number) {
  help.friendIds.push(friendId)
  if (!missingHelperCount(help)) addMemberCoupon(help.memberId, help.offerId)
}
