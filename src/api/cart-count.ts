import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minCache } from '@/utils/min-cache'
import { getNumber } from './ask'
import { businessTypes } from './codes/cart'
import type { HermesType } from './codes/promotion'
import type { CodeOf, Id } from './types'

/** Which cart. */
export interface CartKey {
  /** The mall's, a neighbourhood's, the scanner's or the single store's. */
  businessType: CodeOf<typeof businessTypes>
  /** The store, where each has a cart of its own; in a neighbourhood's the activity, and all of them without it. */
  refId?: Id
  /** In a neighbourhood's: what is picked up alone, or what is delivered. */
  subType?: CodeOf<typeof HermesType>
}

/** Of these, each store has its own. */
const ofStores: number[] = [businessTypes.scan, businessTypes.store]

/** The whole cart, with all activities. */
const wholeOf = ({ businessType, refId }: CartKey) => ({
  businessType,
  refId: ofStores.includes(businessType) ? refId : undefined,
})
export const cartName = (cart: CartKey) => ['cart', ...Object.values(wholeOf(cart))].join(' ')

/** How many pieces the carts hold, since anything was changed in them. */
let known = new Map<string, number>()
const keyOf = (cart: CartKey) => `${cartName(cart)} ${minCache.get('ut')}`
export const knownCount = (cart: CartKey) => known.get(keyOf(cart))
/** An answer that is older than a change goes into the map that is dropped. */
export const forgetCounts = () => void (known = new Map())

/** In pieces, without gifts: an addition raises it by its `num`. */
export async function getCartCount(cart: CartKey) {
  const counts = known
  const data = { activityPlatform, ...wholeOf(cart) }
  const reply = await getNumber('/frontier-trade-web/frontapi/cart/count/get', data)
  counts.set(keyOf(cart), reply.data)
  return reply
}
