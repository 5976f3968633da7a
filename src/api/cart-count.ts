import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minCache } from '@/utils/min-cache'
import { getNumber } from './requests'
import { businessTypes } from './codes/cart'
import type { HermesType } from './codes/promotion'
import type { CodeOf, Id } from './types'

export interface CartKey {
  /**
   * Kind of cart: `mall` for the goods of all stores, `store` for a single store's, `scan` for goods scanned in a
   * store, `communityGroup` for neighbours' purchases.
   */
  businessType: CodeOf<typeof businessTypes>
  /**
   * Id of the store, for `scan` and `store`. For the neighbours' cart, the id of one neighbours' purchase, or missing
   * for all of them.
   */
  refId?: Id
  /** Limits the neighbours' cart to goods for pickup, or to goods for delivery. */
  subType?: CodeOf<typeof HermesType>
}

/** Kinds of carts of which each store has its own. */
const storeCartTypes: number[] = [businessTypes.scan, businessTypes.store]

/**
 * Returns the key of the whole cart. The neighbours' cart has one key for all neighbours' purchases, since their goods
 * are counted together.
 */
const wholeCartKeyOf = ({ businessType, refId }: CartKey) => ({
  businessType,
  refId: storeCartTypes.includes(businessType) ? refId : undefined,
})
export const cartKeyText = (cart: CartKey) => ['cart', ...Object.values(wholeCartKeyOf(cart))].join(' ')

/** Known number of pieces in each cart. The calls in `cart.ts` that change a cart clear the map. */
let loadedCounts = new Map<string, number>()
const countKeyOf = (cart: CartKey) => `${cartKeyText(cart)} ${minCache.get('ut')}`
export const loadedCartCount = (cart: CartKey) => loadedCounts.get(countKeyOf(cart))
/**
 * Forgets the known numbers. The map is replaced, not emptied, so that a late response to an older request is written
 * to the old map and ignored.
 */
export const forgetCartCounts = () => void (loadedCounts = new Map())

/**
 * Returns the number of pieces in a cart, without gifts. The service may leave out goods that can't be bought now. When
 * goods are added, the number must rise by their `num`.
 */
export async function getCartCount(cart: CartKey) {
  const [counts, key] = [loadedCounts, countKeyOf(cart)]
  const data = { activityPlatform, ...wholeCartKeyOf(cart) }
  const response = await getNumber('/frontier-trade-web/frontapi/cart/count/get', data)
  counts.set(key, response.data)
  return response
}
