import { ShareBizType } from '@/api/codes/share'
import { shares, type Share } from '../share/shares'
import { day, now } from '../tools/clock'
import {
  addCoupon,
  couponEnd,
  isBeingGiven,
  isHeld,
  memberCoupons,
  obstacleOf,
  offerOf,
  type MemberCoupon,
} from './coupons'

/** So long a friend has time to take it. */
const life = day

/** What came from a friend stays. */
export const canGive = (coupon: MemberCoupon) =>
  offerOf(coupon.offerId)!.isGivable &&
  !coupon.isGift &&
  !obstacleOf(coupon) &&
  (isHeld(coupon) || isBeingGiven(coupon))

export const givenCoupon = ({ bizValue, memberId }: Pick<Share, 'bizValue' | 'memberId'>) =>
  memberCoupons.find((coupon) => String(coupon.id) === bizValue && coupon.memberId === memberId)

const givingsOf = ({ id }: MemberCoupon) =>
  shares.filter(({ bizType, bizValue }) => bizType === ShareBizType.givenCoupon && bizValue === String(id))

const isOpen = ({ isOver, madeAt }: Share) => !isOver && madeAt + life > now()

/** The giver's app tells that the link is out; that can come late, or never. Links that went out before end with it. */
export function startGiving(share: Share) {
  const coupon = givenCoupon(share)
  if (!coupon || !canGive(coupon) || !isOpen(share)) return
  const givings = givingsOf(coupon)
  for (const older of givings.slice(0, givings.indexOf(share))) older.isOver = true
  coupon.givingUntil = share.madeAt + life
}

/** No link that is out is good any longer, whether its app has told of it or not. */
export function stopGiving(coupon: MemberCoupon) {
  for (const share of givingsOf(coupon)) share.isOver = true
  coupon.givingUntil = undefined
}

/** Why the link doesn't give its coupon to this member; nothing when it does. */
export function giftRefusal(share: Share, memberId: number): [message: string, code?: string] | undefined {
  const coupon = givenCoupon(share)
  if (!coupon) return ['优惠券已失效']
  if (coupon.memberId === memberId) return ['不能领取自己送出的优惠券']
  if (coupon.takenBy) return ['来晚了，优惠券已经被领取']
  if (coupon.usedAt) return ['优惠券已经被使用']
  if (couponEnd(coupon) <= now()) return ['优惠券已过期', '253505']
  return isOpen(share) ? undefined : ['赠送已结束，优惠券已退回给好友']
}

/** It changes hands in one step: at no moment have both of them it, or neither. */
export function takeGift(share: Share, memberId: number, proof: string) {
  const coupon = givenCoupon(share)!
  const { offerId, faceValue, endTime } = coupon
  stopGiving(coupon)
  coupon.takenBy = proof
  addCoupon(memberId, offerId, { faceValue, endTime, isGift: true })
}
