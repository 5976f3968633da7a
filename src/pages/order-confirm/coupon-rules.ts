import type { CheckoutCoupon } from '@/api/checkout'
import { couponScopes } from '@/api/coupon'

type Choice = Pick<CheckoutCoupon, 'couponType' | 'scope' | 'checked' | 'storeIdList'>

const storesOf = ({ storeIdList = [] }: Choice) => storeIdList.map(String)

/**
 * Whether a coupon can't be chosen beside those that are. One for goods and one for freight may come from the platform,
 * and as many from stores; where several stores are settled together, each may have its own.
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
