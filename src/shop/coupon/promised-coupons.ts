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
type PromisedCoupons = ReturnType<typeof storedPromisedCoupons>
export const storedPromisedCoupons = () =>
  minCache.has('promisedCoupons') ? minCache.get('promisedCoupons') : undefined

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

async function receive(promised: PromisedCoupons) {
  if (!promised?.hermesIds?.length) return
  let receiving: Promise<unknown> | undefined
  await loadInTime(async () => {
    const hermesIds = await loadFreeCouponIds(promised.mpId, promised.hermesIds)
    const requests = hermesIds.map((hermesId) => receiveCouponOnce(hermesId, 0, { isQuiet: true }))
    receiving = loadInTime(() => Promise.all(requests), 5000)
  }, 5000)
  await receiving
  // Deletes the stored coupons only if they haven't been replaced by those of a newer purchase.
  if (minCache.get('promisedCoupons') === promised) minCache.delete('promisedCoupons')
}

/**
 * Receives the coupons that were included in the displayed price, so that cart and checkout show no higher price than
 * the product's page. If this fails, or if loading or receiving them takes more than 5 seconds, the purchase continues
 * without the coupons.
 */
export const receivePromisedCoupons = () => receive(storedPromisedCoupons())

/** Ends when `receiveCouponsForCart` has ended for all goods that were added to the cart. */
let endOfCartCoupons: Promise<unknown> = Promise.resolve()
export const waitForCartCoupons = () => endOfCartCoupons

/**
 * Does the same as `receivePromisedCoupons` for goods that were added to the cart. `promised` has to be read before the
 * goods are added, since the coupons of the next product may replace the stored ones during that request.
 */
export function receiveCouponsForCart(promised: PromisedCoupons) {
  const end = receive(promised)
  endOfCartCoupons = Promise.all([endOfCartCoupons, end])
  return end
}
