import { giveStatuses, useStatuses, type Coupon } from '@/api/coupon'
import type { ShownCoupon } from '@/shop/coupon/coupon-texts'

/** What has become of it. That it is given away, the services tell beside it. */
export const CouponUseStatus = { ...useStatuses, giving: 5, given: 6 } as const

const { used, expired, giving, given } = CouponUseStatus
const names: Record<number, string> = { [used]: '已使用', [expired]: '已过期', [giving]: '赠送中', [given]: '已赠送' }

/** A coupon that has left the usable ones, with what has become of it. */
export function recordEntry(coupon: Coupon): ShownCoupon {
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
