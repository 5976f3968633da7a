/*
 * Hands out coupons and discount codes, lists the coupons members still hold unused, and moves
 * requests for friends' help along. The two giving tables pass a member id on through
 * `makeGiveActions`. The other two change shared records, so their filters see the result at the
 * next call of `rows`.
 */
import {
  addMemberCoupon,
  addMemberDiscountCode,
  couponEndTimeOf,
  couponHelpRequests,
  couponOffers,
  discountCodes as allDiscountCodes,
  couponHelpStatusOf,
  couponHelpStatuses,
  addFriendHelpForCoupon,
  isUnusedAndNotGivenAway,
  memberCoupons as allMemberCoupons,
  memberName,
  now,
  couponOfferById,
  newInventedPersonId,
  timeText,
} from '../world'
import { makeGiveActions } from './give-actions'
import type { Section } from './section'

export const couponsSection: Section = {
  title: '发放优惠券',
  rows: () =>
    couponOffers.map(({ id, title, faceValue, useLimit }) => ({
      id,
      cells: { 优惠券: title, 面值: faceValue, 门槛: useLimit || '无' },
      actions: makeGiveActions((memberId) => addMemberCoupon(memberId, id)),
    })),
}

export const discountCodesSection: Section = {
  title: '发放优惠码',
  rows: () =>
    allDiscountCodes.map(({ id, code, least, endTime }) => ({
      id,
      cells: { 优惠码: code, 门槛: least, 有效期至: timeText(endTime) },
      actions: makeGiveActions((memberId) => addMemberDiscountCode(memberId, id)),
    })),
}

export const memberCouponsSection: Section = {
  title: '会员的优惠券',
  // The comparison is strict: a coupon whose end time equals `now()` is already left out.
  rows: () =>
    allMemberCoupons
      .filter((coupon) => isUnusedAndNotGivenAway(coupon) && couponEndTimeOf(coupon) > now())
      .toReversed()
      .map((coupon) => ({
        id: coupon.id,
        cells: {
          会员: memberName(coupon.memberId),
          优惠券: couponOfferById(coupon.offerId)!.title,
          有效期至: timeText(couponEndTimeOf(coupon)),
        },
        actions: { 过期: () => (coupon.endTime = now()) },
      })),
}

export const helpRequestsSection: Section = {
  title: '优惠券助力',
  // A request needs an `endsAt` as well as the running status to be listed.
  rows: () =>
    couponHelpRequests
      .filter((help) => help.endsAt && couponHelpStatusOf(help) === couponHelpStatuses.running)
      .map((help) => ({
        id: help.id,
        cells: {
          会员: memberName(help.memberId),
          优惠券: couponOfferById(help.offerId)!.title,
          已助力: help.friendIds.length,
        },
        actions: {
          // The ids of the friends who have already helped are passed in, so that the new one can
          // differ from them.
          好友助力: () => addFriendHelpForCoupon(help, newInventedPersonId(help.friendIds)),
          到期: () => (help.endsAt = now()),
        },
      })),
}
