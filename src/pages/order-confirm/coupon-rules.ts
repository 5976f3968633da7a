import type { CheckoutCoupon } from '@/api/checkout'
import { couponScopes } from '@/api/coupon'

type Choice = Pick<CheckoutCoupon, 'couponType' | 'scope' | 'checked' | 'storeIdList'>

const storesOf = ({ storeIdList = [] }: Choice) => storeIdList.map(String)

/**
 * Whether the chosen coupons exclude this one. The platform and the store each allow one coupon for goods and one for
 * delivery. In an order from several stores, each store can have its own coupons.
 */
export function isRuledOut(coupon: Choice, all: Choice[], storeCount: number): boolean {
  if (coupon.checked) return false
  const { couponType, scope } = coupon
  const rivals = all.filter((other) => other.checked && other.couponType === couponType && other.scope === scope)
  if (!rivals.length) return false
  if (scope !== couponScopes.store || storeCount < 2) return true
  const stores = storesOf(coupon)
  const alike = rivals.filter((rival) => storesOf(rival).length === stores.length)
  return rivals.flatMap(storesOf).every((id) => stores.includes(id)) || alike.length === storeCount
}
