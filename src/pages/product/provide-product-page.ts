import { computed, provide, reactive, ref, watch } from 'vue'
import { HermesType } from '@/api/codes/promotion'
import type { SpecCombination } from '@/api/product'
import type { Id } from '@/api/types'
import { reloadAt } from '@/hooks'
import { nextFrame } from '@/kit/next-task'
import { onOnline, onOutdated, onShow, usePage, useRouter, whenIdle } from '@/kit/pages'
import { saveSharer } from '@/shop/earning/sharers'
import { useProduct } from '@/shop/product/use-product'
import { useProductPlace } from '@/shop/product/use-product-place'
import { useAppStore } from '@/store/modules/app'
import { logUnlessRefused, showError } from '@/utils/failures'
import { mainPriceOf } from '@/utils/goods-price'
import { minCache } from '@/utils/min-cache'
import { pause } from '@/utils/pause'
import { sameId } from '@/utils/same-id'
import { announcedPromotion, type PromotionBand } from './promotion-band'
import { useShareCommission } from './use-share-commission'
import { useOpenGroups } from './use-open-groups'
import { useGraduallyRenderedBlocks, useProductLayout } from './use-product-layout'
import { useVariantOffer } from './use-variant-offer'
import { productPageKey } from './use-product-page'
import { providePurchase } from './use-purchase'
import { useVariantIndependentData } from './use-variant-independent-data'

function createProductPage() {
  const page = usePage()!
  const router = useRouter()
  const product = useProduct()
  const { query, given, mpId, pageType, state, priceAndStock, sku, shownId, baseInfoLoaded } = product
  const place = useProductPlace(product)
  const { refreshVariantData, ...offer } = useVariantOffer(product, trackProduct)
  const layout = useProductLayout()
  const { loadVariantIndependentData, ...variantIndependentData } = useVariantIndependentData(product, place, layout)
  const { loadCommission, ...earning } = useShareCommission(product)

  const belt = () => offer.productHermesBelt.value
  const purchase = providePurchase({
    product,
    place,
    belt,
    onVariantChosen: showVariant,
    onPlaceChange: refreshForPlace,
  })
  const groups = useOpenGroups(() => {
    const { hermesId, hermesType } = sku.value
    return hermesId && hermesType === HermesType.groupBuy ? { skuId: shownId.value, hermesId } : undefined
  })

  let assignGoodsToSharer = (_ids: (Id | undefined)[]) => {}
  /**
   * Whether the rest of the first screen can be shown, below the product's price and name. Its parts appear together,
   * unless they take longer than a second.
   */
  const isSettled = ref(false)
  let mayLoadOffers = false
  /**
   * Token of the member for whom the page was loaded. For another member, the whole page loads again, since more than
   * the prices may differ.
   */
  let memberToken: string | undefined
  async function loadProductPage() {
    memberToken = minCache.get('ut')
    const blocks = layout.loadLayout(mpId.value)
    if (!(await product.load(1000))) return
    const skus = product.skuMpIdList.value ?? []
    assignGoodsToSharer([shownId.value, mpId.value, ...skus.map((one) => one.skuId)])
    mayLoadOffers = true
    const firstScreen = Promise.all([blocks, refreshVariantData(), variantIndependentData.specials.reload()])
    await Promise.race([firstScreen, pause(1000)])
    const isFirstLoad = !isSettled.value
    isSettled.value = true
    await nextFrame()
    const rest = [isFirstLoad && loadVariantIndependentData(), place.checkSaleArea(), loadCommission()]
    await Promise.all(rest).catch((error) => logUnlessRefused('product', error))
    trackProduct('product_detail')
  }

  // If the price loads late, the chosen variant isn't known at first. The offers are then loaded for the whole product,
  // and again for the variant.
  watch(baseInfoLoaded, () => mayLoadOffers && void refreshVariantData())

  async function loadWithSharer() {
    try {
      const { shared, assignGoods } = await saveSharer(query)
      assignGoodsToSharer = assignGoods
      if (shared?.mpId) mpId.value = shared.mpId
      if (shared?.pageType && shared.pageType !== pageType)
        return await router.replace({ name: 'ProductDetail', params: { ...query, pageType: shared.pageType } })
      await loadProductPage()
    } catch (error) {
      product.handleLoadError(error)
    }
  }
  // Before the first request, renders the data of the product tile that the shopper has tapped, since each request
  // costs a few ms.
  const opening = given.mpName ? nextFrame().then(loadWithSharer) : loadWithSharer()

  /**
   * Reloads price and offers after the server has refused an action: the product may have sold out, or cost more by
   * now.
   */
  onOutdated(() => {
    if (state.value !== 'ready') return // the product itself hasn't loaded yet
    void product.load()
    void refreshVariantData()
  })

  let isFirstShow = true
  async function refreshOnShow() {
    const needsWholeReload = isFirstShow || memberToken !== minCache.get('ut')
    if (!needsWholeReload) void refreshVariantData()
    if (isSettled.value) void loadVariantIndependentData()
    if (!(await place.loadStationIfNeeded()) || !needsWholeReload) return
    isFirstShow = false
    await opening
    await new Promise<void>(whenIdle)
    // If the shopper has left the page meanwhile, the page loads when they return.
    if (page.isTop.value) await loadProductPage()
    else isFirstShow = true
  }
  onShow(() => void refreshOnShow().catch(showError))
  onOnline(() => void (state.value === 'failed' ? loadWithSharer() : product.isPriceOutdated() && loadProductPage()))

  function refreshForPlace(isReturn: boolean) {
    if (!isReturn) {
      offer.refreshPrices() // if the shopper has just returned to the page, `refreshOnShow` reloads these data
      void variantIndependentData.live.reload()
    }
    void product.reloadPrice()
    void layout.loadLayout()
  }

  /** Changes the chosen variant. The popup responds to the tap first, and then the page below changes. */
  async function showVariant(sku: SpecCombination) {
    if (sameId(sku.skuId, product.skuId.value)) return
    await nextFrame()
    product.selectVariant(sku)
    void refreshVariantData()
  }

  /**
   * Promotion that the page shows. A promotion that was announced and hasn't started yet comes before the running one.
   */
  const band = computed(
    (): PromotionBand | null | undefined => announcedPromotion(sku.value, product.externalPrice.value) ?? belt(),
  )
  reloadAt(
    () => band.value?.endTime,
    () => Promise.all([product.loadPrice(), refreshVariantData()]),
  )

  function trackProduct(ev: string) {
    const { orgId = '', storeName = '' } = variantIndependentData.store.data ?? {}
    void useAppStore().userBehaviorTrack({ store_id: orgId, pri: shownId.value, prn: storeName, ev })
  }

  return reactive({
    product,
    purchase,
    ...offer,
    ...variantIndependentData,
    ...earning,
    ...layout,
    ...useGraduallyRenderedBlocks(layout.moduleList, isSettled),
    groups,
    band,
    /**
     * Whether the price can be shown. Until the page's own price has loaded, this may be the price of the tile that the
     * shopper has tapped.
     */
    hasPrice: computed(
      () =>
        product.isPriced.value ||
        (!!given.mpName && (state.value !== 'ready' || mainPriceOf(priceAndStock.value) != null)),
    ),
    isFailed: computed(() => state.value === 'failed' || state.value === 'gone'),
    isSettled,
    loadWithSharer,
    /** Whether each popup of the page is open. The popup for choosing a variant isn't among them. */
    popups: reactive({ serves: false, params: false, address: false, coupon: false, share: false }),
  })
}

export type ProductPage = ReturnType<typeof createProductPage>

/** Creates the data of a product page, which its blocks get by `useProductPage`. */
export function provideProductPage(): ProductPage {
  const page = createProductPage()
  provide(productPageKey, page)
  return page
}
