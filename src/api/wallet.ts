import { guidActivityPlatform } from '@/utils/platform'
import { withDefaults } from '@/utils/with-defaults'
import { getRecord } from './requests'
import type { Coupon } from './coupon'
import type { Amount, Paging } from './types'

/** Overview of what the member owns. The numbers include only what can be used now. */
export interface WalletSummary {
  /** Number of points. Must match the number from `accountInfo`. */
  integration: number
  discountCouponNum: number
  /** Money in the wallet. Must match the `balanceAmount` of `walletAccount`. */
  wallet: Amount
  /**
   * Commission that the member has earned and can withdraw. Must match the `balanceAmount` of `getCommissionAccount`.
   */
  commission: Amount
  bankCardNum: number
  /** Number of equity cards. */
  interestsNum: number
  giftCardNum: number
  pickingCardNum: number
  /** A page of the coupons that the member can still receive. Sent if `showDetail` is 1. */
  couponCenter?: (Coupon & { hermesTitle?: string })[]
}

const emptySummary = {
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
  const query = { platformType: guidActivityPlatform, ...data }
  return getRecord<WalletSummary>('/membra-web/frontapi/mywallet/detail/get', query).then(withDefaults(emptySummary))
}
