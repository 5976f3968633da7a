import { guidActivityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import type { Coupon } from './coupon'
import type { Paging } from './types'

export interface WalletSummary {
  /** The points balance. */
  integration: number
  discountCouponNum: number
  wallet: number
  commission: number
  bankCardNum: number
  interestsNum: number
  giftCardNum: number
  pickingCardNum: number
  /** Coupons still on offer; only when asked with `showDetail` 1. */
  couponCenter?: (Coupon & { hermesTitle: string })[]
}

export const myWalletDetail = (data: Paging & { showDetail?: number }) =>
  minRequest.get<WalletSummary>('/membra-web/frontapi/mywallet/detail/get', {
    platformType: guidActivityPlatform,
    ...data,
  })
