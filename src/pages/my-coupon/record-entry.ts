import { giveStatuses, useStatuses, type Coupon } from '@/api/coupon'
import type { ShownCoupon } from '@/shop/coupon/coupon-texts'

/** What has become of it. That it is given away, the services tell beside it. */
export const CouponUseStatus = { ...useStatuses, giving: 5, given: 6 } as const

const names: Record<number, string> = { 2: '已使用', 3: '已过期', 5: '赠送中', 6: '已赠送' }

/** A coupon that has left the usable ones, with what has become of it. */
export function recordEntry(coupon: Coupon): ShownCoupon {
  const { giving, given } = CouponUseStatus
  const gift: Record<number, number> = { [giveStatuses.waiting]: giving, [giveStatuses.taken]: given }
  const status = gift[coupon.giveStatus ?? 0] ?? coupon.status
  return {
    ...coupon,
    status,
    statusStr: names[status ?? 0],
    statusType: 'xd',
    isSupportGive: status === giving ? 1 : 0,
  }
}
