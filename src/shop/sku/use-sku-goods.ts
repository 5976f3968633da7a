import { ref, shallowRef, watch } from 'vue'
import { getProductHermesBelt, type ProductHermesBelt } from '@/api/product'
import type { Id } from '@/api/types'
import { promotionQueryFor, loadPickupStation, type ProductPlace } from '@/shop/product/product-promotion'
import { getMapInfo, isPricedForPlace } from '@/store/shop'
import { logUnlessRefused } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { loadInTime } from '@/utils/sending'
import { goodsInSettings, isPointsPage, loadSkuGoods, type SkuGoods, type SkuSettings } from './sku-goods'

/** Returns the product that the add-to-cart sheet shows, and the place for which its prices and stock are valid. */
export function useSkuGoods(settings: Readonly<SkuSettings>) {
  const goods = shallowRef<SkuGoods>(goodsInSettings(settings))
  const location = shallowRef<ProductPlace>(getMapInfo())
  /** Whether the product's data have loaded. Until then, the sheet shows only what its caller knows. */
  const isLoaded = ref(false)
  const isLoading = ref(false)
  let shownProductKey = ''
  const beginRequest = newestOnly()

  /**
   * Loads the product. Returns false if the sheet was closed or another request was sent before the response arrived.
   */
  async function loadProduct(): Promise<boolean> {
    const { mpId, childMpId, hermes, pageType } = settings
    const isNewest = beginRequest()
    const productKey = JSON.stringify([mpId, childMpId, hermes, pageType])
    // Keeps the old data if the same product is opened again, until the response arrives.
    if (shownProductKey !== productKey || !mpId) {
      shownProductKey = productKey
      goods.value = goodsInSettings(settings)
      isLoaded.value = !mpId
    }
    if (!mpId) return true
    isLoading.value = true
    try {
      const place = (await loadPickupStation(hermes)) ?? getMapInfo()
      if (!isNewest()) return false
      location.value = place
      const passedGoods = isPricedForPlace(settings.goods, place) ? settings.goods : {}
      const loadedGoods = await loadSkuGoods(mpId, { ...settings, goods: passedGoods }, place)
      if (!isNewest()) return false
      goods.value = loadedGoods
      isLoaded.value = true
      return true
    } catch (error) {
      if (isNewest()) throw error
      return false
    } finally {
      if (isNewest()) isLoading.value = false
    }
  }

  function cancelLoading() {
    beginRequest()
    isLoading.value = false
  }

  return { goods, location, isLoaded, isLoading, loadProduct, cancelLoading }
}

interface BeltSubject {
  /**
   * Id of the variant or product whose promotion is loaded. If it is empty or false, nothing is loaded, such as while
   * the sheet is closed.
   */
  id?: Id | false
  /** Ids of the chosen extras, and of the chosen parts of a combined product. */
  chosenIds: Id[]
  areaCode?: Id
}

/** Loads the promotion of a variant or product as `belt`, which is `undefined` until the response arrives. */
export function useHermesBelt(getSubject: () => BeltSubject, settings: Readonly<SkuSettings>) {
  const belt = shallowRef<ProductHermesBelt>()
  /**
   * Ends with the latest request, or 5 seconds after that request was sent. Counted from a tap instead, each purchase
   * would take 5 seconds while the service is silent.
   */
  let beltRequest: Promise<unknown> = Promise.resolve()
  const beginRequest = newestOnly()

  async function loadBelt(subjectWithId: BeltSubject & { id: Id }) {
    const isNewest = beginRequest()
    const promotionQuery = promotionQueryFor(settings.hermes, isPointsPage(settings))
    try {
      const { data } = await getProductHermesBelt({ ...subjectWithId, ...promotionQuery })
      if (isNewest()) belt.value = data ?? {}
    } catch (error) {
      logUnlessRefused('promotion', error) // not shown, since the price response contains the promotion, too
    }
  }
  watch(
    [() => getSubject().id, () => getSubject().chosenIds.join()],
    ([id], [idBefore]) => {
      if (id !== idBefore) belt.value = undefined
      if (!id) return void beginRequest()
      beltRequest = loadInTime(() => loadBelt({ ...getSubject(), id }), 5000)
    },
    { immediate: true },
  )

  /** Returns the ids of coupons that the shopper hasn't received yet, although the shown price may include them. */
  async function loadUnreceivedCouponIds() {
    await beltRequest
    return String(belt.value?.couponIds ?? '')
      .split(',')
      .filter(Boolean)
  }

  return { belt, loadUnreceivedCouponIds }
}
