import { couponSubTypes } from '@/api/coupon'

interface CouponParts {
  /** Kind of value. 0 is a fixed amount, 1 a discount, 2 a random amount. */
  type: 0 | 1 | 2
  /** Part of the value that is shown in large letters. */
  pre: string | number
  /** Rest of the value, which is shown in small letters. */
  after: string
}

function splitAtDecimals(value: string): { pre: string; after: string } {
  const [whole, decimals] = value.split('.')
  return { pre: whole, after: decimals ? `.${decimals}` : '' }
}

/**
 * Splits a coupon's value into the parts in which it is written. Without a value, returns only the kind: 1 for a
 * discount, 2 for a random amount, `false` for a fixed one.
 */
export function useCouponType(subType: number): 1 | 2 | false
export function useCouponType(subType: number, value: string | number): CouponParts
export function useCouponType(subType: number, value?: string | number) {
  const type = couponSubTypes.discount.includes(subType) ? 1 : couponSubTypes.random.includes(subType) ? 2 : 0
  if (value === undefined || value === null) return type || false
  if (!type) return { type, pre: value, after: '' }
  // A random amount is a range such as "1~20", of which the highest amount is shown.
  const { pre, after } = splitAtDecimals(type === 2 ? String(value).split('~').at(-1)! : String(value))
  return { type, pre, after: type === 1 ? `${after}折` : after }
}

/** Whether the coupon's amount is drawn only when it is received. */
export const hasRandomAmount = ({ subType }: { subType: number }) => useCouponType(subType) === 2
