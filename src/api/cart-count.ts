import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minCache } from '@/utils/min-cache'
import { quietly } from '@/utils/request/quietly'
import { getValue } from './ask'
import type { Id } from './types'

/** Which cart: 1 the mall's, 2 community group buying, 3 scan shopping, 5 the single store's. */
export interface CartKey {
  businessType: number
  refId?: Id
  /** With `businessType` 2: whether it is picked up or delivered, a `HermesType`. */
  subType?: number
}

export const cartName = ({ businessType, refId }: CartKey) =>
  ['cart', businessType, ...([3, 5].includes(businessType) ? [refId] : [])].join(' ')

/** How many pieces the carts hold, since anything was changed in them. */
let known = new Map<string, number>()
const keyOf = (cart: CartKey) => `${cartName(cart)} ${minCache.get('ut')}`
export const knownCount = (cart: CartKey) => known.get(keyOf(cart))
/** An answer that is older than a change goes into the map that is dropped. */
export const forgetCounts = () => void (known = new Map())

export async function getCartCount(data: CartKey) {
  const counts = known
  const reply = await getValue<number>(
    '/frontier-trade-web/frontapi/cart/count/get',
    { activityPlatform, ...data },
    quietly,
  )
  counts.set(keyOf(data), Number(reply.data ?? 0))
  return reply
}
