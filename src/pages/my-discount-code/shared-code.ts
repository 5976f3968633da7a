import type { DiscountCode } from '@/api/referral'

/** As much of a code as its link tells. */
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
