import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minCache } from '@/utils/min-cache'
import { quietly } from '@/utils/request/quietly'
import { getNumber } from './ask'
import { businessTypes } from './codes/checkout'
import type { HermesType } from './codes/promotion'
import type { CodeOf, Id } from './types'

/** Which cart. */
export interface CartKey {
  /** The mall's, a neighbourhood's, the scanner's or the single store's. */
  businessType: CodeOf<typeof businessTypes>
  /** The store, where each has a cart of its own; in a neighbourhood's the activity. */
  refId?: Id
  /** In a neighbourhood's: whether it is picked up or delivered. */
  subType?: CodeOf<typeof HermesType>
}

/** Of these, each store has its own. */
const ofStores: number[] = [businessTypes.scan, businessTypes.store]

export const cartName = ({ businessType, refId }: CartKey) =>
  ['cart', businessType, ...(ofStores.includes(businessType) ? [refId] : [])].join(' ')

/** How many pieces the carts hold, since anything was changed in them. */
let known = new Map<string, number>()
const keyOf = (cart: CartKey) => `${cartName(cart)} ${minCache.get('ut')}`
export const knownCount = (cart: CartKey) => known.get(keyOf(cart))
/** An answer that is older than a change goes into the map that is dropped. */
export const forgetCounts = () => void (known = new Map())

export async function getCartCount(data: CartKey) {
  const counts = known
  const reply = await getNumber('/frontier-trade-web/frontapi/cart/count/get', { activityPlatform, ...data }, quietly)
  counts.set(keyOf(data), reply.data)
  return reply
}
