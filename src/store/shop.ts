import { businessTypes } from '@/api/codes/cart'
import { priceTypes, pricingMethods } from '@/api/codes/product'
import type { SearchStore } from '@/api/search'
import type { Id, PositionInfo } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { events } from '@/utils/events'
import { minCache } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'
import { defaultPosition } from '@/utils/settings'
import { withDistrict } from '@/utils/with-district'

/** Whether the app shows a single store instead of the retailer's whole mall. */
export const isSingleStore = (settings = minCache.get('appInfo')): boolean => settings?.domainMode === 2

/**
 * Whether goods of this store can be opened and bought. In the app of a single store, this is only so for goods of that
 * store.
 */
export const isSoldInThisShop = (storeId?: Id | null): boolean =>
  !isSingleStore() || !storeId || sameId(storeId, minCache.get('store')?.storeId)

/** Returns whether the shopper would need another store for these goods, and shows a message if so. */
export function refuseOtherStore(storeId?: Id | null): boolean {
  if (isSoldInThisShop(storeId)) return false
  showToast({ title: '该商品在当前门店不可售' })
  return true
}

/**
 * Chooses the store in which the shopper shops from now on. This may be for the whole app, or for scanning goods in the
 * store.
 */
export function saveChosenStore(
  store: Pick<SearchStore, 'storeId' | 'storeName' | 'channelCode' | 'logoUrl' | 'address'>,
) {
  const { storeId, storeName, channelCode = '', logoUrl = '', address = '' } = store
  minCache.set('store', { storeId, storeName, channelCode, logoUrl, address })
}

/** Returns the cart that the app shows: that of the whole mall, or that of the single store. */
export const currentCart = (): { businessType: number; refId?: Id } =>
  isSingleStore()
    ? { businessType: businessTypes.store, refId: minCache.get('store')?.storeId }
    : { businessType: businessTypes.mall }

/** Returns the place in which the shopper shops. Its region decides on prices and stock. */
export function getMapInfo(): PositionInfo {
  return withDistrict(minCache.get('location') ?? minCache.get('position') ?? defaultPosition)
}

let choiceCount = 0
/**
 * Number of the shopper's latest choice of a place that has been set. If the app itself changes the place, such as
 * after a deletion or a refusal, this number stays the same. So a choice that is still being saved can replace that
 * place afterwards.
 */
export let latestPlaceChoice = 0
/** Returns a number for a place that the shopper has chosen, but that is only set after a wait. */
export const numberPlaceChoice = () => ++choiceCount
/**
 * Sets the place in which the shopper shops. `choice` is the number from `numberPlaceChoice`. The place is ignored if
 * the shopper has chosen another one since.
 */
export function setMapInfo(place: PositionInfo, choice = numberPlaceChoice()) {
  if (choice < latestPlaceChoice) return
  latestPlaceChoice = choice
  minCache.set('location', place)
  events.emit('placeChanged')
}

/**
 * Whether the price of the goods is valid for `place`, since prices differ by region. By default, this is the shopper's
 * place. Goods without a known region count as valid.
 */
export const isPricedForPlace = (goods?: { pricedIn?: Id }, place = getMapInfo()): boolean =>
  !goods?.pricedIn || sameId(goods.pricedIn, place.regionCode)

/**
 * Returns the parameters for requests of prices and stock. `isPoints` is for the points mall, where goods are paid with
 * points. `place` is that of the pickup station, if the goods are picked up.
 */
export const priceQueryFor = ({ isPoints = false, place = getMapInfo() } = {}) => ({
  areaCode: place.regionCode,
  priceType: isPoints ? priceTypes.points : priceTypes.yuan,
  pricingMethod: isPoints ? pricingMethods.points : pricingMethods.yuan,
  stockType: 3 as const,
})
