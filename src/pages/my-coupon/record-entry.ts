import type { Coupon } from '@/api/coupon'
import type { ShownCoupon } from '@/shop/coupon/coupon-texts'

export const CouponUseStatus = { used: 2, expired: 3, giving: 5, given: 6 } as const

const names: Record<number, string> = { 2: '已使用', 3: '已过期', 5: '赠送中', 6: '已赠送' }

/** A coupon that has left the usable ones, with what has become of it. */
export function recordEntry(coupon: Coupon): ShownCoupon {
  const { giving, given } = CouponUseStatus
  const status = { 1: giving, 2: given }[coupon.giveStatus ?? 0] ?? coupon.status
  return {
    ...coupon,
    status,
    statusStr: names[status ?? 0],
    statusType: 'xd',
    isSupportGive: status === giving ? 1 : 0,
  }
}
