import { couponSubTypes } from '@/api/coupon'

interface CouponParts {
  /** 0 a fixed amount, 1 a discount, 2 a random amount. */
  type: 0 | 1 | 2
  /** What stands in large type, and what follows it. */
  pre: string | number
  after: string
}

function split(value: string): { pre: string; after: string } {
  const [whole, decimals] = value.split('.')
  return { pre: whole, after: decimals ? `.${decimals}` : '' }
}

/** How a coupon's value is written; without a value, only whether it is a discount (1) or a random amount (2). */
export function useCouponType(subType: number): 1 | 2 | false
export function useCouponType(subType: number, value: string | number): CouponParts
export function useCouponType(subType: number, value?: string | number) {
  const type = couponSubTypes.discount.includes(subType) ? 1 : couponSubTypes.random.includes(subType) ? 2 : 0
  if (value === undefined || value === null) return type || false
  if (!type) return { type, pre: value, after: '' }
  // A random amount is given as a range: what counts is how much it can be.
  const { pre, after } = split(type === 2 ? String(value).split('~').at(-1)! : String(value))
  return { type, pre, after: type === 1 ? `${after}折` : after }
}

/** A coupon of a random amount: a popup tells what luck gave. */
export const isByLuck = ({ subType }: { subType: number }) => useCouponType(subType) === 2
