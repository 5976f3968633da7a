import type { CheckoutCoupon } from '@/api/checkout'
import { couponScopes } from '@/api/coupon'

type CouponChoice = Pick<CheckoutCoupon, 'couponType' | 'scope' | 'checked' | 'storeIdList'>

const storeIdsOf = ({ storeIdList = [] }: CouponChoice) => storeIdList.map(String)

/**
 * Whether this coupon can't be used together with the coupons that are already chosen. The platform and the store each
 * allow one coupon for goods and one for delivery. In an order from several stores, each store can have its own
 * coupons.
 */
export function isExcludedByChosen(coupon: CouponChoice, all: CouponChoice[], storeCount: number): boolean {
  if (coupon.checked) return false
  const { couponType, scope } = coupon
  const rivals = all.filter((other) => other.checked && other.couponType === couponType && other.scope === scope)
  if (!rivals.length) return false
  if (scope !== couponScopes.store || storeCount < 2) return true
  const stores = storeIdsOf(coupon)
  const alike = rivals.filter((rival) => storeIdsOf(rival).length === stores.length)
  return rivals.flatMap(storeIdsOf).every((id) => stores.includes(id)) || alike.length === storeCount
}
