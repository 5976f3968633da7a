import { computed, reactive, shallowRef, watch } from 'vue'
import { statsMpNum } from '@/api/common'
import { footprintTypes, update as leaveFootprint } from '@/api/footprint'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import {
  getProductComboList,
  getProductHermesBelt,
  getProductHermesDetail,
  getProductHermesTagList,
  getProductSaleNum,
  type Combo,
  type ProductHermesBelt,
  type ProductHermesDetail,
  type ProductTags,
} from '@/api/product'
import type { Id } from '@/api/types'
import { useEarlyTap, useRetry } from '@/hooks'
import { useRouter } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { showModal } from '@/store/modules/modal'
import { getMapInfo } from '@/store/shop'
import { logUnlessRefused } from '@/utils/failures'
import { useFavorite } from '@/shop/people/use-favorite'
import { promotionQueryFor } from '@/shop/product/product-promotion'
import type { Product } from '@/shop/product/use-product'
import { newestOnly } from '@/utils/newest-only'
import { sameId } from '@/utils/same-id'
import { runningPromotion } from './promotion-band'

interface Offer extends Required<ProductTags> {
  /** Id of the variant or product that the data belong to. */
  id?: Id
  /** Promotion of the variant. `null`: there is none, `undefined`: it hasn't loaded yet. */
  productHermesBelt?: ProductHermesBelt | null
  /** Details of how the best price is calculated. */
  hermesDetail?: ProductHermesDetail
  saleNum?: number
  tagListLoaded: boolean
  showCombo: boolean
  fixedComboNum: number
  comboShowNum: number
  comboList: Combo[]
}

const noCombos = { showCombo: false, fixedComboNum: 0, comboShowNum: 0, comboList: [] }
const noTags = { couponTagList: [], optionTagList: [], singleTagList: [] }
const emptyOffer = (id?: Id): Offer => ({
  id,
  tagListLoaded: false,
  ...noTags,
  ...noCombos,
})

/**
 * Loads the data of the chosen variant: promotion, tags, combos, number of sales, and whether it is a favourite. Each
 * call of `refreshVariantData` fills a new record, so that late responses for another variant change nothing on the
 * page.
 */
export function useVariantOffer(product: Product, track: (event: string) => void) {
  const router = useRouter()
  const offer = shallowRef(reactive(emptyOffer()))
  const { mpId, mainMpId, hermes, isPoints } = product
  const { favorite, load: loadFavorite, ...favoriteActions } = useFavorite(() => product.shownId.value, track)

  /**
   * Whether the chosen variant is known, since favourites are saved by variant. If the product has variants, this is
   * the case once the price has loaded.
   */
  const isVariantKnown = () =>
    product.baseInfoLoaded.value || (!!product.productInfo.value.productVO && !product.isSeries.value)
  const waitForData = useEarlyTap(isVariantKnown)
  /**
   * Adds the product to the favourites, or removes it. Before adding, waits until the chosen variant is known, for 3
   * seconds at most. Removing works at once.
   */
  async function toggleFavorite() {
    if (useLoginStore().isLoggedIn && !favorite.isOn) {
      await waitForData()
      // If the variant turns out to be a favourite already, it stays a favourite. Otherwise the product is added, even
      // if the shopper has left the page meanwhile.
      if (favorite.isOn || !isVariantKnown()) return
    }
    void favoriteActions.toggleFavorite()
  }

  const isCommunityGroup = hermes?.hermesType === HermesType.communityGroup
  const promotionQuery = promotionQueryFor(hermes, isPoints)
  const { hermesId } = promotionQuery

  /** Loads a part of the current offer. An error is only logged, since the page can do without this part. */
  const loadPart = (load: (variantOffer: Offer, id: Id) => Promise<unknown>) =>
    load(offer.value, offer.value.id!).catch((error) => logUnlessRefused('product offer', error))

  function refreshVariantData(id: Id = product.isSeries.value ? product.shownId.value : mpId.value) {
    // If the known data belong to the same variant or to the whole product, they are shown until the new ones have
    // loaded.
    const belongsToProduct = [id, mpId.value].some((one) => sameId(offer.value.id, one))
    offer.value = reactive(belongsToProduct ? { ...offer.value, id } : emptyOffer(id))
    if (useLoginStore().isLoggedIn) void loadPart(saveVisit)
    return Promise.all([loadPart(loadPrices), loadPart((_, id) => loadFavorite(id)), loadPart(loadTags)])
  }

  /**
   * Reloads prices and tags of the same variant, as after a change of the area or the extras, or after receiving a
   * coupon.
   */
  function refreshPrices() {
    if (offer.value.id) [loadPrices, loadTags].forEach(loadPart)
  }
  watch([product.combineIds, product.materialGroupList], refreshPrices)

  const saveVisit = (_: Offer, id: Id) =>
    leaveFootprint({
      mpId: id,
      businessType: isPoints ? footprintTypes.pointsMall : footprintTypes.shop,
      ...(product.isSeries.value && { parentId: mainMpId.value }),
    })

  const retry = useRetry(refreshPrices)
  const beginPriceRequest = newestOnly()
  /**
   * Loads the promotion and the details of the best price. They change together, since the page shows parts of the same
   * calculation in several places.
   */
  async function loadPrices(variantOffer: Offer, id: Id) {
    const isNewest = beginPriceRequest()
    const extras = product.materialGroupList.value.flatMap(({ materialList }) => materialList)
    const chosenIds = [...product.combineIds.value, ...extras.map(({ storeMpId }) => storeMpId)]
    const query = { id, ...promotionQuery, areaCode: product.placeForPrices().regionCode, chosenIds }
    const [promotion, detail] = await Promise.all([
      getProductHermesBelt(query).catch(retry.scheduleRetry),
      getProductHermesDetail(query).catch((error) => logUnlessRefused('best price', error)),
    ])
    if (!isNewest()) return
    if (promotion) {
      retry.stopRetrying()
      const { data: belt } = promotion
      Object.assign(variantOffer, { productHermesBelt: belt, hermesDetail: detail?.data })
      const { isPriced, priceAndStock } = product
      const isMissing = !belt && isCommunityGroup && isPriced.value
      const { hermesStatus } = priceAndStock.value
      // A missing record means that the promotion has ended, unless the promotion was only announced or is still
      // running.
      const hasEnded = isMissing && hermesStatus !== hermesStatuses.announced && hermesStatus !== hermesStatuses.running
      if (hasEnded && variantOffer === offer.value) showPromotionEnded()
    }
    void loadSaleCount(variantOffer).catch((error) => logUnlessRefused('sales', error))
  }

  async function loadSaleCount(variantOffer: Offer) {
    const belt = productHermesBelt.value
    variantOffer.saleNum = await (belt?.hermesId ? loadPromotionSales(belt) : loadMonthlySales())
  }

  const showPromotionEnded = () =>
    showModal({
      content: '当前商品活动已经结束',
      confirmText: '逛逛其他',
      confirm: () => router.push('CommunityGrouponList'),
    })

  async function loadMonthlySales() {
    const query = { mpIds: [mainMpId.value], periodName: 'month' }
    const { data } = await getProductSaleNum({ ...query, is_point_mp: isPoints ? 1 : 0 })
    return data?.dataList?.[0]?.saleNum ?? 0
  }

  async function loadPromotionSales({ hermesId, hermesStageId }: ProductHermesBelt) {
    const { storeId } = product.productInfo.value.productVO ?? {}
    const ids = product.skuMpIdList.value?.map(({ serialProductVO }) => serialProductVO?.merchantProductId)
    const { data } = await statsMpNum({
      hermesId: hermesId!,
      mpId: mainMpId.value,
      storeId,
      hermesStageId,
      ...(product.isSeries.value && { skuMpIdList: ids?.filter((id) => !!id) }),
    })
    return data?.num ?? 0
  }

  async function loadTags(variantOffer: Offer, id: Id) {
    try {
      const { data } = await getProductHermesTagList({ ids: [id], hermesId })
      const tags = data?.[0]
      Object.assign(variantOffer, { ...noTags, ...tags })
      if (hasCombos(variantOffer)) await loadCombos(variantOffer, id)
      else if (tags) Object.assign(variantOffer, noCombos)
    } finally {
      variantOffer.tagListLoaded = true
    }
  }

  const hasCombos = ({ optionTagList }: Offer) => optionTagList.some(({ type }) => type === HermesType.combo)

  async function loadCombos(variantOffer: Offer, storeMpId: Id) {
    const areaCode = getMapInfo().regionCode
    const { data } = await getProductComboList({ storeMpId, areaCode })
    if (areaCode !== getMapInfo().regionCode) return // the combos for the shopper's new area are being loaded
    const { fixedComboNum = 0, comboShowNum = 0, comboList = [] } = data ?? {}
    Object.assign(variantOffer, { showCombo: true, fixedComboNum, comboShowNum, comboList })
  }

  const productHermesBelt = computed(() => {
    const { productHermesBelt: belt } = offer.value
    return belt === undefined ? runningPromotion(product.sku.value, product.externalPrice.value) : belt
  })

  return {
    offer,
    hermesId,
    productHermesBelt,
    refreshVariantData,
    refreshPrices,
    favorite,
    isVariantKnown,
    toggleFavorite,
  }
}
