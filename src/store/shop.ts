import { businessTypes } from '@/api/codes/cart'
import { priceTypes, pricingMethods } from '@/api/codes/product'
import type { SearchStore } from '@/api/search'
import type { Id, PositionInfo } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { events } from '@/utils/events'
import { minCache } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'
import { defaultPosition } from '@/utils/settings'
import { withRegion } from '@/utils/with-region'

/** The app is one store's own shop instead of the retailer's whole mall. */
export const isSingleStore = (settings = minCache.get('appInfo')): boolean => settings?.domainMode === 2

/** In single-store mode goods of other stores can neither be opened nor bought. */
export const isSoldHere = (storeId?: Id | null): boolean =>
  !isSingleStore() || !storeId || sameId(storeId, minCache.get('store')?.storeId)

/** True, and told, when the shopper can't have these goods in the shown store. */
export function needOtherStore(storeId?: Id | null): boolean {
  if (isSoldHere(storeId)) return false
  showToast({ title: '该商品在当前门店不可售' })
  return true
}

/** Where the shopper shops from now on: with the whole app, or with the scanner in their hand. */
export function shopIn(store: Pick<SearchStore, 'storeId' | 'storeName' | 'channelCode' | 'logoUrl' | 'address'>) {
  const { storeId, storeName, channelCode = '', logoUrl = '', address = '' } = store
  minCache.set('store', { storeId, storeName, channelCode, logoUrl, address })
}

/** The cart that the app shows. */
export const shownCart = (): { businessType: number; refId?: Id } =>
  isSingleStore()
    ? { businessType: businessTypes.store, refId: minCache.get('store')?.storeId }
    : { businessType: businessTypes.mall }

/** Where the shopper shops: its area decides on prices and stock. */
export function getMapInfo(): PositionInfo {
  return withRegion(minCache.get('location') ?? minCache.get('position') ?? defaultPosition)
}
export function setMapInfo(place: PositionInfo) {
  minCache.set('location', place)
  events.emit('placeChanged')
}

/** False for goods whose price was told for another region than the shopper's, or that of the station. */
export const isPricedHere = (goods?: { pricedIn?: Id }, place = getMapInfo()): boolean =>
  !goods?.pricedIn || sameId(goods.pricedIn, place.regionCode)

/** How prices and stock are asked for: in cash or, in the points mall, in points. `place`: the station of what is picked up. */
export const priceQuestion = ({ isPoints = false, place = getMapInfo() } = {}) => ({
  areaCode: place.regionCode,
  priceType: isPoints ? priceTypes.points : priceTypes.yuan,
  pricingMethod: isPoints ? pricingMethods.points : pricingMethods.yuan,
  stockType: 3,
})
