import {
  addCoupon,
  addMemberCode,
  couponEnd,
  couponHelps,
  couponOffers,
  discountCodes as allDiscountCodes,
  helpStatus,
  helpStatuses,
  helpWith,
  isStillOwned,
  memberCoupons as allMemberCoupons,
  memberName,
  now,
  offerOf,
  strangerFor,
  timeText,
} from '../world'
import { giveActions } from './give-actions'
import type { Section } from './section'

export const coupons: Section = {
  title: '发放优惠券',
  rows: () =>
    couponOffers.map(({ id, title, faceValue, useLimit }) => ({
      id,
      cells: { 优惠券: title, 面值: faceValue, 门槛: useLimit || '无' },
      actions: giveActions((memberId) => addCoupon(memberId, id)),
    })),
}

export const discountCodes: Section = {
  title: '发放优惠码',
  rows: () =>
    allDiscountCodes.map(({ id, code, least, endTime }) => ({
      id,
      cells: { 优惠码: code, 门槛: least, 有效期至: timeText(endTime) },
      actions: giveActions((memberId) => addMemberCode(memberId, id)),
    })),
}

export const memberCoupons: Section = {
  title: '会员的优惠券',
  rows: () =>
    allMemberCoupons
      .filter((coupon) => isStillOwned(coupon) && couponEnd(coupon) > now())
      .toReversed()
      .map((coupon) => ({
        id: coupon.id,
        cells: {
          会员: memberName(coupon.memberId),
          优惠券: offerOf(coupon.offerId)!.title,
          有效期至: timeText(couponEnd(coupon)),
        },
        actions: { 过期: () => (coupon.endTime = now()) },
      })),
}

export const helps: Section = {
  title: '优惠券助力',
  rows: () =>
    couponHelps
      .filter((help) => help.endsAt && helpStatus(help) === helpStatuses.running)
      .map((help) => ({
        id: help.id,
        cells: { 会员: memberName(help.memberId), 优惠券: offerOf(help.offerId)!.title, 已助力: help.friendIds.length },
        actions: {
          好友助力: () => helpWith(help, strangerFor(help.friendIds)),
          到期: () => (help.endsAt = now()),
        },
      })),
}
