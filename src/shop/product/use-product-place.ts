/*
 * Keeps the place of a product page up to date and asks the server whether the product is sold
 * there. The place comes from the shop's current position or, for pickup goods, from `station`,
 * which is shared with `useProduct` and may be filled by either side. A new place triggers the
 * sale area check once the product is ready. Station search and area check each drop outdated
 * answers and repeat failed requests.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { useEventBus, useRetry } from '@/hooks'
import { onShow, usePage, useRouter } from '@/kit/pages'
import { loadOpenStation } from '@/shop/station/current-station'
import { showModal } from '@/store/modules/modal'
import { getMapInfo } from '@/store/shop'
import { newestOnly } from '@/utils/newest-only'
import { needsPickup, isOutsideSaleArea, placeOfStation, type ProductPlace } from './product-promotion'
import type { Product } from './use-product'

/**
 * Returns the place that a product is delivered to, and whether the product is sold there. For some promotions, the
 * place is a pickup station.
 */
export function useProductPlace(product: Product) {
  const page = usePage()
  const router = useRouter()
  const { mpId, hermes, station } = product
  const addressByStation = needsPickup(hermes)

  const ownPlace = shallowRef<ProductPlace>(getMapInfo())
  const address = computed(() => (addressByStation ? station.value : ownPlace.value))
  const canAreaNotSale = ref(false)

  function updatePlace() {
    // A page that lies under another one keeps its place, and `onShow` catches up later. Without a
    // page, the place is updated at once.
    if (page?.isTop.value !== false) ownPlace.value = getMapInfo()
  }
  onShow(updatePlace)
  useEventBus('placeChanged', updatePlace)

  // The error can be dropped here, since `loadStationIfNeeded` has scheduled the next retry before
  // it throws.
  const stationRetry = useRetry(() => loadStationIfNeeded().catch(() => {}))
  const beginStationRequest = newestOnly()
  /**
   * Loads the pickup station, if the promotion requires one. Returns false if no station has the product, or if a newer
   * search has begun.
   */
  async function loadStationIfNeeded(): Promise<boolean> {
    if (!addressByStation) return true
    const isNewest = beginStationRequest()
    const availableStation = await loadOpenStation(getMapInfo(), hermes!.hermesId).catch((error) => {
      stationRetry.scheduleRetry(error)
      throw error
    })
    if (!isNewest()) return false
    // Also stops when no station was found: that is an answer, and only failed requests are
    // repeated.
    stationRetry.stopRetrying()
    if (!availableStation) {
      showNoStationDialog()
      return false
    }
    station.value = placeOfStation(availableStation)
    return true
  }

  const showNoStationDialog = () =>
    showModal({
      content: '当前商品无可用自提点',
      confirmText: '前往普通商品',
      showCancelButton: true,
      cancelText: '我知道了',
      confirm: () => router.push({ name: 'ProductDetail', params: { mpId: mpId.value } }),
      cancel: () => router.push('CommunityGrouponList'),
    })

  const retry = useRetry(checkSaleArea)
  const beginSaleAreaRequest = newestOnly()
  let checkedPlace: ProductPlace | undefined
  async function checkSaleArea() {
    const place = address.value
    if (!place || place === checkedPlace) return
    // Set before the request, so that a second call for the same place object returns early while
    // the first is under way.
    checkedPlace = place
    const isNewest = beginSaleAreaRequest()
    const { storeId } = product.productInfo.value.productVO ?? {}
    try {
      const isOutside = await isOutsideSaleArea(place, { mpId: mpId.value, storeId }, hermes)
      if (!isNewest()) return
      canAreaNotSale.value = isOutside
      retry.stopRetrying()
    } catch (error) {
      // Otherwise the retry would take this place for checked and return without a request.
      checkedPlace = undefined
      retry.scheduleRetry(error)
    }
  }
  // Before the product is ready, its `storeId` may be missing from the query.
  watch(address, () => product.state.value === 'ready' && checkSaleArea())

  return { address, addressByStation, canAreaNotSale, loadStationIfNeeded, checkSaleArea }
}
