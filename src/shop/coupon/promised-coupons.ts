import { getProductCoupon } from '@/api/product'
import type { Id } from '@/api/types'
import { minCache } from '@/utils/min-cache'
import { hasId } from '@/utils/same-id'
import { loadInTime } from '@/utils/sending'
import { receiveCouponOnce } from './use-coupon'
import { hasRandomAmount } from './use-coupon-type'

/**
 * Stores the coupons that a product's displayed price includes, though the shopper hasn't received them yet.
 * `receivePromisedCoupons` receives them at the purchase.
 */
export const savePromisedCoupons = (mpId: Id, hermesIds: Id[] = []) =>
  void minCache.set('promisedCoupons', { mpId, hermesIds })

/**
 * Returns the stored coupons that can be received without asking the shopper. They cost no points, need no help from
 * friends, and have a fixed amount.
 */
async function loadFreeCouponIds(mpId: Id, hermesIds: Id[]) {
  const { data } = await getProductCoupon({ id: mpId })
  const ownIds = (data?.couponUserList ?? []).map(({ hermesId }) => hermesId)
  return (data?.couponList ?? [])
    .filter((coupon) => !coupon.receiveType && !coupon.spentPoints && !coupon.isReceive && !hasRandomAmount(coupon))
    .map(({ hermesId }) => hermesId)
    .filter((hermesId) => hasId(hermesIds, hermesId) && !hasId(ownIds, hermesId))
}

/**
 * Receives the coupons that were included in the displayed price, so that cart and checkout show no higher price than
 * the product's page. If this fails or takes more than 5 seconds, the purchase continues without the coupons.
 */
export async function receivePromisedCoupons() {
  const promised = minCache.has('promisedCoupons') ? minCache.get('promisedCoupons') : undefined
  if (!promised?.hermesIds?.length) return
  await loadInTime(async () => {
    const hermesIds = await loadFreeCouponIds(promised.mpId, promised.hermesIds)
    await Promise.all(hermesIds.map((hermesId) => receiveCouponOnce(hermesId, 0, { isQuiet: true })))
  }, 5000)
  // Deletes the stored coupons only if they haven't been replaced by those of a newer purchase.
  if (minCache.get('promisedCoupons') === promised) minCache.delete('promisedCoupons')
}
