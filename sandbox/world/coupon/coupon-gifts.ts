import { ShareBizType } from '@/api/codes/share'
import { shareLinks, type ShareLink } from '../share/share-links'
import { day, now } from '../tools/clock'
import {
  addMemberCoupon,
  couponEndTimeOf,
  isBeingGivenAway,
  isUnusedAndNotGivenAway,
  memberCoupons,
  unusableReasonOf,
  couponOfferById,
  type MemberCoupon,
} from './coupons'

/** Time that a friend has to accept a coupon, counted from the creation of the link. */
const acceptancePeriod = day

/** Whether the member can give the coupon to a friend now. Coupons that came from a friend can't be passed on. */
export const canGiveCoupon = (coupon: MemberCoupon) =>
  couponOfferById(coupon.offerId)!.isGivable &&
  !coupon.isGift &&
  !unusableReasonOf(coupon) &&
  (isUnusedAndNotGivenAway(coupon) || isBeingGivenAway(coupon))

export const couponOfGiftLink = ({ bizValue, memberId }: Pick<ShareLink, 'bizValue' | 'memberId'>) =>
  memberCoupons.find((coupon) => String(coupon.id) === bizValue && coupon.memberId === memberId)

const giftLinksOf = ({ id }: MemberCoupon) =>
  shareLinks.filter(({ bizType, bizValue }) => bizType === ShareBizType.givenCoupon && bizValue === String(id))

const isGiftLinkOpen = ({ isOver, madeAt }: ShareLink) => !isOver && madeAt + acceptancePeriod > now()

/** Marks the coupon as being given, so that the member can't use it for now. Earlier links to it become invalid. */
export function startGivingCoupon(share: ShareLink) {
  const coupon = couponOfGiftLink(share)
  if (!coupon || !canGiveCoupon(coupon) || !isGiftLinkOpen(share)) return
  const giftLinks = giftLinksOf(coupon)
  for (const older of giftLinks.slice(0, giftLinks.indexOf(share))) older.isOver = true
  coupon.givingUntil = share.madeAt + acceptancePeriod
}

/**
 * Ends the attempt to give a coupon to a friend. All links to the coupon become invalid, including those that the app
 * never reported as sent.
 */
export function endGivingCoupon(coupon: MemberCoupon) {
  for (const share of giftLinksOf(coupon)) share.isOver = true
  coupon.givingUntil = undefined
}

/**
 * Returns the reason why the member can't accept the coupon behind this link, or `undefined` if nothing is in the way.
 */
export function couponGiftRefusal(share: ShareLink, memberId: number): [message: string, code?: string] | undefined {
  const coupon = couponOfGiftLink(share)
  if (!coupon) return ['优惠券已失效']
  if (coupon.memberId === memberId) return ['不能领取自己送出的优惠券']
  if (coupon.takenBy) return ['来晚了，优惠券已经被领取']
  if (coupon.usedAt) return ['优惠券已经被使用']
  if (couponEndTimeOf(coupon) <= now()) return ['优惠券已过期', '253505']
  return isGiftLinkOpen(share) ? undefined : ['赠送已结束，优惠券已退回给好友']
}

/** Moves the coupon from the giver to the friend in one step, so that it never belongs to both or to neither. */
export function acceptCouponGift(share: ShareLink, memberId: number, proof: string) {
  const coupon = couponOfGiftLink(share)!
  const { offerId, faceValue, endTime } = coupon
  endGivingCoupon(coupon)
  coupon.takenBy = proof
  addMemberCoupon(memberId, offerId, { faceValue, endTime, isGift: true })
}
