import { getProductCoupon } from '@/api/product'
import type { Id } from '@/api/types'
import { minCache } from '@/utils/min-cache'
import { hasId } from '@/utils/same-id'
import { askInTime } from '@/utils/sending'
import { takeCoupon } from './use-coupon'
import { isByLuck } from './use-coupon-type'

/**
 * Coupons that the price of what is bought next may count, though the shopper has yet to take them. A guest does so after
 * the login, and so does a member whose login has ended.
 */
export const promiseCoupons = (mpId: Id, hermesIds: Id[] = []) =>
  void minCache.set('promisedCoupons', { mpId, hermesIds })

/**
 * Others cost points or friends' help, which nobody has agreed to, or are had already. What luck will give no price counts:
 * that is drawn where it is shown.
 */
async function freeCoupons(mpId: Id, hermesIds: Id[]) {
  const { data } = await getProductCoupon({ id: mpId })
  const held = (data?.couponUserList ?? []).map(({ hermesId }) => hermesId)
  return (data?.couponList ?? [])
    .filter((coupon) => !coupon.receiveType && !coupon.spentPoints && !coupon.isReceive && !isByLuck(coupon))
    .map(({ hermesId }) => hermesId)
    .filter((hermesId) => hasId(hermesIds, hermesId) && !hasId(held, hermesId))
}

/** Without them, cart and checkout would ask for more than the product's page has said; but they sell all the same. */
export async function takePromisedCoupons() {
  const promised = minCache.has('promisedCoupons') ? minCache.get('promisedCoupons') : undefined
  if (!promised?.hermesIds?.length) return
  await askInTime(async () => {
    const hermesIds = await freeCoupons(promised.mpId, promised.hermesIds)
    await Promise.all(hermesIds.map((hermesId) => takeCoupon(hermesId, 0, { isQuiet: true })))
  }, 5000)
  if (minCache.get('promisedCoupons') === promised) minCache.delete('promisedCoupons') // else something else is bought now
}
