import { ref, shallowRef, watch } from 'vue'
import { getProductHermesBelt, type ProductHermesBelt } from '@/api/product'
import type { Id } from '@/api/types'
import { promotionQuestion, stationOf, type ProductPlace } from '@/shop/product/product-promotion'
import { getMapInfo, isPricedHere } from '@/store/shop'
import { noteFailure } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { askInTime } from '@/utils/sending'
import { givenGoods, isPointsPage, loadGoods, type SkuGoods, type SkuSettings } from './sku-goods'

/** The goods that the sheet shows, and the place that their prices and stock are for. */
export function useSkuGoods(settings: Readonly<SkuSettings>) {
  const goods = shallowRef<SkuGoods>(givenGoods(settings))
  const location = shallowRef<ProductPlace>(getMapInfo())
  /** Their record has come. Until then there is only what the caller knows. */
  const isKnown = ref(false)
  const isLoading = ref(false)
  let shown = ''
  const begin = newestOnly()

  /** Resolves with false when something newer was asked, or the sheet was closed, before the answer came. */
  async function load(): Promise<boolean> {
    const { mpId, childMpId, hermes, pageType } = settings
    const isNewest = begin()
    const wanted = JSON.stringify([mpId, childMpId, hermes, pageType])
    // The same goods once more are shown as they were until the answer is here.
    if (shown !== wanted || !mpId) {
      shown = wanted
      goods.value = givenGoods(settings)
      isKnown.value = !mpId
    }
    if (!mpId) return true
    isLoading.value = true
    try {
      const to = (await stationOf(hermes)) ?? getMapInfo()
      if (!isNewest()) return false
      location.value = to
      const given = isPricedHere(settings.goods, to) ? settings.goods : {}
      const answer = await loadGoods(mpId, { ...settings, goods: given }, to)
      if (!isNewest()) return false
      goods.value = answer
      isKnown.value = true
      return true
    } catch (error) {
      if (isNewest()) throw error
      return false
    } finally {
      if (isNewest()) isLoading.value = false
    }
  }

  function forget() {
    begin()
    isLoading.value = false
  }

  return { goods, location, isKnown, isLoading, load, forget }
}

interface BeltSubject {
  /** A SKU or product; nothing as long as it isn't settled. */
  id?: Id | false
  /** Extras, and parts of a set. */
  chosenIds: Id[]
  areaCode?: Id
}

/** The promotion of one SKU or product: nothing until its own has come. */
export function useHermesBelt(subject: () => BeltSubject, settings: Readonly<SkuSettings>) {
  const belt = shallowRef<ProductHermesBelt>()
  let answer: Promise<unknown> = Promise.resolve()
  const begin = newestOnly()

  async function ask(asked: BeltSubject & { id: Id }) {
    const isNewest = begin()
    const question = promotionQuestion(settings.hermes, isPointsPage(settings))
    try {
      const { data } = await getProductHermesBelt({ ...asked, ...question })
      if (isNewest()) belt.value = data ?? {}
    } catch (error) {
      noteFailure('promotion', error) // the price row knows it, too
    }
  }
  watch(
    [() => subject().id, () => subject().chosenIds.join()],
    ([id], [before]) => {
      if (id !== before) belt.value = undefined
      if (!id) return void begin()
      answer = ask({ ...subject(), id })
    },
    { immediate: true },
  )

  /** Coupons that its price may count, though the shopper has yet to take them. */
  async function couponsToTake() {
    await askInTime(() => answer)
    return String(belt.value?.couponIds ?? '')
      .split(',')
      .filter(Boolean)
  }

  return { belt, couponsToTake }
}
