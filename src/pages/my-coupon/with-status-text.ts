import { couponGiftStatuses, couponUsageStatuses, type Coupon } from '@/api/coupon'
import type { ShownCoupon } from '@/shop/coupon/coupon-texts'

/** States of a coupon that can't be used: used, expired, waiting for a friend to accept it, or accepted by a friend. */
export const CouponUseStatus = { ...couponUsageStatuses, giving: 5, given: 6 } as const

const { used, expired, giving, given } = CouponUseStatus
const statusTexts: Record<number, string> = {
  [used]: '已使用',
  [expired]: '已过期',
  [giving]: '赠送中',
  [given]: '已赠送',
}

/** Returns a used, expired or given coupon, with its state as text. */
export function withStatusText(coupon: Coupon): ShownCoupon {
  const giftStatuses: Record<number, number> = {
    [couponGiftStatuses.waiting]: giving,
    [couponGiftStatuses.taken]: given,
  }
  const status = giftStatuses[coupon.giveStatus ?? 0] ?? coupon.status
  return {
    ...coupon,
    status,
    statusStr: statusTexts[status ?? 0],
    statusType: 'xd',
    isSupportGive: status === giving ? 1 : 0,
  }
}
