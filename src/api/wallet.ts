import { guidActivityPlatform } from '@/utils/platform'
import { orNone } from '@/utils/or-none'
import { getRecord } from './ask'
import type { Coupon } from './coupon'
import type { Amount, Paging } from './types'

/** The numbers count what can be used. */
export interface WalletSummary {
  /** Points: as many as `accountInfo` tells. */
  integration: number
  discountCouponNum: number
  /** As much as `walletAccount` and `getCommissionAccount` tell as their `balanceAmount`. */
  wallet: Amount
  commission: Amount
  bankCardNum: number
  /** Equity cards. */
  interestsNum: number
  giftCardNum: number
  pickingCardNum: number
  /** Coupons that the member can still receive: a page of them, asked for with `showDetail` 1. */
  couponCenter?: (Coupon & { hermesTitle?: string })[]
}

const nothing = {
  integration: 0,
  discountCouponNum: 0,
  wallet: 0,
  commission: 0,
  bankCardNum: 0,
  interestsNum: 0,
  giftCardNum: 0,
  pickingCardNum: 0,
}
export const myWalletDetail = (data: Paging & { showDetail?: number }) => {
  const asked = { platformType: guidActivityPlatform, ...data }
  return getRecord<WalletSummary>('/membra-web/frontapi/mywallet/detail/get', asked).then(orNone(nothing))
}
