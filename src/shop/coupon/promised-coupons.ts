import type { Id } from '@/api/types'
import { minCache } from '@/utils/min-cache'
import { askInTime } from '@/utils/sending'
import { takeCoupon } from './use-coupon'

/**
 * Free coupons that the price of what is bought next counts, though the shopper has yet to take them. A guest does so after
 * the login, and so does a member whose login has ended.
 */
export const promiseCoupons = (hermesIds: Id[] = []) => void minCache.set('promisedCoupons', hermesIds)

/** Without them, cart and checkout would ask for more than the product's page has said; but they sell all the same. */
export async function takePromisedCoupons() {
  const hermesIds = (minCache.has('promisedCoupons') && minCache.get('promisedCoupons')) || []
  const take = () => Promise.all(hermesIds.map((hermesId) => takeCoupon(hermesId, 0, { isQuiet: true })))
  await askInTime(take, 5000)
  if (minCache.get('promisedCoupons') === hermesIds) minCache.delete('promisedCoupons') // else something else is bought now
}
