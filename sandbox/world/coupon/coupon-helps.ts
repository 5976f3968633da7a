import { day, now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { addMemberCoupon, receivableCouponCount, couponOfferById, type CouponOffer } from './coupons'

/** Member's request for help: once enough friends have helped, the member receives the coupon. */
export interface HelpRequest {
  id: number
  memberId: number
  offerId: number
  friendIds: number[]
  /** Latest time at which friends can help. Missing until the app has requested a link for them. */
  endsAt?: number
}

const helpPeriod = day

export const helpRequests = table<HelpRequest>('coupon-helps', () => [])

export const missingHelperCount = ({ offerId, friendIds }: HelpRequest) =>
  Math.max(0, (couponOfferById(offerId)!.helpers ?? 1) - friendIds.length)

export const helpRequestStatuses = { running: 1, succeeded: 2, failed: 3 } as const
export function helpRequestStatusOf(help: HelpRequest) {
  if (!missingHelperCount(help)) return helpRequestStatuses.succeeded
  return help.endsAt && help.endsAt <= now() ? helpRequestStatuses.failed : helpRequestStatuses.running
}
const isHelpRequestRunning = (help: HelpRequest) => helpRequestStatusOf(help) === helpRequestStatuses.running

/** Returns the member's requests for help, newest first. Those without a link for friends are left out. */
export const helpRequestsOf = (memberId: number) =>
  helpRequests.filter((help) => help.memberId === memberId && help.endsAt).toReversed()
export const runningHelpRequestsOf = (memberId: number) => helpRequestsOf(memberId).filter(isHelpRequestRunning)

/**
 * Returns the member's latest request for help with this coupon. If there is none, or if it has ended and the member
 * can still receive the coupon, a new request is created. Lists don't show it before the app has requested a link for
 * friends.
 */
export function findOrAddHelpRequest(memberId: number, offer: CouponOffer) {
  const latest = helpRequests.findLast((help) => help.memberId === memberId && help.offerId === offer.id)
  if (latest && (isHelpRequestRunning(latest) || !receivableCouponCount(offer, memberId))) return latest
  const help: HelpRequest = { id: nextId(helpRequests), memberId, offerId: offer.id, friendIds: [] }
  helpRequests.push(help)
  return help
}

export function startHelpPeriod(help: HelpRequest) {
  help.endsAt ??= Math.min(now() + helpPeriod, couponOfferById(help.offerId)!.endTime)
}

/** Counts a friend's help. The last friend who is needed brings the member the coupon. */
export function addFriendsHelp(help: HelpRequest, friendId: number) {
  help.friendIds.push(friendId)
  if (!missingHelperCount(help)) addMemberCoupon(help.memberId, help.offerId)
}
