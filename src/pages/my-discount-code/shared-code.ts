import type { DiscountCode } from '@/api/referral'

/** Fields of a discount code that the server returns for the code's share link. */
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
