import type { Id } from '@/api/types'
import { askInTime } from '@/utils/sending'
import { takeCoupon } from './use-coupon'

/** Free coupons that the price of the goods counts, though the shopper has yet to take them. */
let promised: Id[] = []

/** Of what is bought next. A guest takes them after the login. */
export const promiseCoupons = (hermesIds: Id[] = []) => void (promised = hermesIds)

/** Without them, cart and checkout would ask for more than the product's page has said; but they sell all the same. */
export async function takePromisedCoupons() {
  const hermesIds = promised
  promised = []
  const take = () => Promise.all(hermesIds.map((hermesId) => takeCoupon(hermesId, 0, { isQuiet: true })))
  await askInTime(take, 5000)
}
