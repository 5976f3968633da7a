import { reactive, shallowRef } from 'vue'
import type { Coupon } from '@/api/coupon'
import { getProductCoupon, receiveCoupon } from '@/api/product'
import type { Id } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { noteFailure, tellFailure } from '@/utils/failures'

/** By `hermesId`: a second request would spend points twice. */
const taking = reactive(new Map<string, 'asked' | 'answered'>())
export const isTaking = ({ hermesId }: Coupon) => taking.get(String(hermesId)) === 'asked'

const tooFewPoints = '010118'

/** What can be taken for a product, and what the shopper holds. */
export function useProductCoupons(mpId: () => Id) {
  const coupons = shallowRef<Coupon[]>([])
  const receivedCoupons = shallowRef<Coupon[]>([])

  let newest = 0
  async function load() {
    const question = ++newest
    try {
      const { data } = await getProductCoupon({ id: mpId() })
      if (question !== newest || !data?.couponList) return
      const withRules = (coupon: Coupon): Coupon => ({ ...coupon, descZh: coupon.desc })
      coupons.value = data.couponList.map(withRules)
      receivedCoupons.value = (data.couponUserList ?? []).map(withRules)
    } catch (error) {
      noteFailure('product coupons', error)
    }
  }

  /** Answers with what the coupon has turned out to be worth, or with nothing when it could not be had. */
  async function take(coupon: Coupon) {
    const id = String(coupon.hermesId)
    if (taking.has(id)) return
    taking.set(id, 'asked')
    try {
      const { data } = await receiveCoupon({ id: coupon.hermesId })
      const { isReceive, canReceive } = data ?? {}
      coupons.value = coupons.value.map((one) =>
        one.hermesId === coupon.hermesId ? { ...one, isReceive, canReceive } : one,
      )
      void load()
      showToast({ title: Number(coupon.receiveType) === 1 ? '兑换成功' : '领取成功' })
      return data
    } catch (error) {
      if ((error as { code?: unknown })?.code === tooFewPoints) showToast({ title: '积分不足 无法兑换' })
      else tellFailure(error)
    } finally {
      // On a quick line the answer is here before the second half of a double tap.
      taking.set(id, 'answered')
      setTimeout(() => taking.delete(id), 600)
    }
  }

  return { coupons, receivedCoupons, load, take }
}
