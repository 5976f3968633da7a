import { ShareBizType } from '@/api/codes/share'
import { shares, type Share } from '../share/shares'
import { day, now } from '../tools/clock'
import {
  addCoupon,
  couponEnd,
  isBeingGiven,
  isStillOwned,
  memberCoupons,
  obstacleOf,
  offerOf,
  type MemberCoupon,
} from './coupons'

/** Time that a friend has to accept a coupon, counted from the creation of the link. */
const life = day

/** Whether the member can give the coupon to a friend now. Coupons that came from a friend can't be passed on. */
export const canGive = (coupon: MemberCoupon) =>
  offerOf(coupon.offerId)!.isGivable &&
  !coupon.isGift &&
  !obstacleOf(coupon) &&
  (isStillOwned(coupon) || isBeingGiven(coupon))

export const givenCoupon = ({ bizValue, memberId }: Pick<Share, 'bizValue' | 'memberId'>) =>
  memberCoupons.find((coupon) => String(coupon.id) === bizValue && coupon.memberId === memberId)

const givingsOf = ({ id }: MemberCoupon) =>
  shares.filter(({ bizType, bizValue }) => bizType === ShareBizType.givenCoupon && bizValue === String(id))

const isOpen = ({ isOver, madeAt }: Share) => !isOver && madeAt + life > now()

/**
 * Marks the coupon as being given, so that the member can't use it for now. Links that were created earlier become
 * invalid. The app requests this after the link was copied or passed to another app, so the request may come late or
 * never.
 */
export function startGiving(share: Share) {
  const coupon = givenCoupon(share)
  if (!coupon || !canGive(coupon) || !isOpen(share)) return
  const givings = givingsOf(coupon)
  for (const older of givings.slice(0, givings.indexOf(share))) older.isOver = true
  coupon.givingUntil = share.madeAt + life
}

/**
 * Ends the giving of a coupon, after the member has taken it back or a friend has accepted it. All links to the coupon
 * become invalid, including those that the app never reported as sent.
 */
export function stopGiving(coupon: MemberCoupon) {
  for (const share of givingsOf(coupon)) share.isOver = true
  coupon.givingUntil = undefined
}

/**
 * Returns the reason why the member can't accept the coupon behind this link, or `undefined` if nothing is in the way.
 */
export function giftRefusal(share: Share, memberId: number): [message: string, code?: string] | undefined {
  const coupon = givenCoupon(share)
  if (!coupon) return ['优惠券已失效']
  if (coupon.memberId === memberId) return ['不能领取自己送出的优惠券']
  if (coupon.takenBy) return ['来晚了，优惠券已经被领取']
  if (coupon.usedAt) return ['优惠券已经被使用']
  if (couponEnd(coupon) <= now()) return ['优惠券已过期', '253505']
  return isOpen(share) ? undefined : ['赠送已结束，优惠券已退回给好友']
}

/** Moves the coupon from the giver to the friend in one step, so that it never belongs to both or to neither. */
export function acceptCouponGift(share: Share, memberId: number, proof: string) {
  const coupon = givenCoupon(share)!
  const { offerId, faceValue, endTime } = coupon
  stopGiving(coupon)
  coupon.takenBy = proof
  addCoupon(memberId, offerId, { faceValue, endTime, isGift: true })
}
