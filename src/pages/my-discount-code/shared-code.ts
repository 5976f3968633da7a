import type { DiscountCode } from '@/api/referral'

/** Fields of a discount code that its share link contains. */
export type SharedCode = Pick<
  DiscountCode,
  | 'referralCode'
  | 'hermesSubType'
  | 'discount'
  | 'reductionAmount'
  | 'fullAmount'
  | 'reductionLimit'
  | 'startTime'
  | 'endTime'
>
