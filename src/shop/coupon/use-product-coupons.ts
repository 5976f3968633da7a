import { shallowRef } from 'vue'
import type { Coupon } from '@/api/coupon'
import { getProductCoupon } from '@/api/product'
import type { Id } from '@/api/types'
import { logUnlessRefused, showRefusal } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { receiveCouponOnce } from './use-coupon'
import { hasRandomAmount } from './use-coupon-type'

/** Loads the coupons for a product: those that the shopper can receive, and those already received. */
export function useProductCoupons(productQuery: () => { id: Id; hermesId?: Id }) {
  const coupons = shallowRef<Coupon[]>([])
  const receivedCoupons = shallowRef<Coupon[]>([])

  const beginRequest = newestOnly()
  async function loadCoupons(handleError = showRefusal) {
    const isNewest = beginRequest()
    try {
      const { data } = await getProductCoupon(productQuery())
      if (!isNewest()) return
      coupons.value = data?.couponList ?? []
      // `mCouponCard` shows the button "可用商品" only if `canReceive` is set, which the service may leave out.
      receivedCoupons.value = (data?.couponUserList ?? []).map((coupon) => ({ canReceive: 1, ...coupon }))
    } catch (error) {
      handleError('product coupons', error)
    }
  }

  /** Receives a coupon. Returns its new state and its random amount, or `undefined` if it couldn't be received. */
  async function receiveAndUpdate(offer: Coupon) {
    const { hermesId, receiveType } = offer
    const received = await receiveCouponOnce(hermesId, receiveType, { hasPopup: hasRandomAmount(offer) })
    void loadCoupons(logUnlessRefused)
    const { isReceive, canReceive } = received ?? {}
    if (canReceive !== undefined)
      coupons.value = coupons.value.map((one) => (one.hermesId === hermesId ? { ...one, isReceive, canReceive } : one))
    return received
  }

  return { coupons, receivedCoupons, loadCoupons, receiveAndUpdate }
}
