/*
 * Sets up the coupon offers of the shop and the coupons that members hold, and works out which of
 * a member's coupons still count. A held coupon stores just the id of its offer, so its value and
 * end time have to be looked up in the offers. A coupon whose offer is not found there counts as
 * unusable.
 */
import { day, now, startOfDay } from './clock'
import { table } from './table'

/** A promotion that gives coupons. */
export interface CouponOffer {
  id: number
  title: string
  /** 0 for goods, 1 for freight. */
  couponType: number
  /** 1 the whole platform, 2 one store. */
  scope: number
  storeId?: number
  /** 4601 an amount, 4602 a discount rate. */
  subType: number
  /**
   * Yuan for an amount. For a rate, tenths of the price that remain to be paid: 9 means 10 % off.
   */
  faceValue: number
  useLimit: number
  startTime: number
  endTime: number
  /** 0 free, 1 for points, 2 by sharing. */
  receiveType: number
  spentPoints?: number
}

export interface MemberCoupon {
  id: number
  memberId: number
  offerId: number
  receivedAt: number
  usedAt?: number
}

/**
 * `own` is spread last, so it replaces the defaults: offer 3500004 passes `subType: 4602` and
 * becomes a rate.
 */
const offer = (id: number, title: string, faceValue: number, useLimit: number, own: Partial<CouponOffer> = {}) => ({
  id,
  title,
  couponType: 0,
  scope: 1,
  subType: 4601,
  faceValue,
  useLimit,
  startTime: startOfDay() - day,
  endTime: startOfDay() + 30 * day,
  receiveType: 0,
  ...own,
})

export const couponOffers = table<CouponOffer>('coupon-offers', () => [
  offer(3500001, '新人见面礼', 15, 99),
  offer(3500002, '全场满减券', 30, 199),
  offer(3500003, '大额满减券', 80, 599),
  offer(3500004, '全场九折券', 9, 100, { subType: 4602 }),
  offer(3500005, '免运费券', 8, 0, { couponType: 1 }),
  offer(3500006, '鲜果专享券', 10, 59, { scope: 2, storeId: 1002 }),
  offer(3500007, '数码立减券', 200, 2999, { scope: 2, storeId: 1007 }),
  offer(3500008, '积分兑换券', 20, 100, { receiveType: 1, spentPoints: 500 }),
  offer(3500009, '好友助力券', 50, 300, { receiveType: 2 }),
])

/**
 * The number is both the coupon's id and the offset of its offer: 4 holds offer 3500004.
 */
export const memberCoupons = table<MemberCoupon>(
  'member-coupons',
  () => [1, 2, 4, 5].map((id) => ({ id, memberId: 10001, offerId: 3500000 + id, receivedAt: now() - day })),
  { isKept: true },
)

/** Received, not used and still valid. */
export const usableCoupons = (memberId: number) =>
  memberCoupons.filter(
    (coupon) =>
      coupon.memberId === memberId &&
      !coupon.usedAt &&
      couponOffers.some(({ id, endTime }) => id === coupon.offerId && endTime > now()),
  )
