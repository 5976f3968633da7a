import { computed, ref, shallowRef } from 'vue'
import { productParts, productTypes } from '@/api/codes/product'
import { HermesType } from '@/api/codes/promotion'
import { SearchPageType } from '@/api/codes/search'
import type { CombineItem, MpPriceStock } from '@/api/price'
import { combineTypes, searchResultMpPriceStockList } from '@/api/price'
import { getProductInfo, getProductSkuList } from '@/api/product'
import type { HermesContext, ProductInfo, ProductSku, SkuChoice } from '@/api/product'
import type { Id } from '@/api/types'
import { type PageParams, useGivenData, useRoute } from '@/kit/pages'
import { getMapInfo, isPricedForPlace, priceQueryFor } from '@/store/shop'
import { limitOrInfinity } from '@/utils/limit-or-infinity'
import { logUnlessRefused, showError, showRefusal, messageOf } from '@/utils/failures'
import { withPromotionPrice } from '@/utils/goods-price'
import { runWithBackgroundRetries } from '@/utils/background-retries'
import { minCache } from '@/utils/min-cache'
import { newestOnly } from '@/utils/newest-only'
import { pause } from '@/utils/pause'
import { parseList } from '@/utils/request/json-text'
import { sameId } from '@/utils/same-id'
import { loadPickupStation, type ProductPlace } from './product-promotion'

function promotionInQuery({ hermesId, hermesType, hermesSubType, hermesOrderCode }: PageParams['ProductDetail']) {
  const [type, subType] = [hermesType, hermesSubType].map((value) => Number(value ?? 0))
  if (!hermesId || !type || !(subType || type === HermesType.seckill)) return
  return { hermesId, hermesType: type, hermesSubType: subType, hermesOrderCode } satisfies HermesContext
}

const combinePartText = ({ chineseName = '', subNum = 1 }: CombineItem) =>
  `${chineseName.length > 10 ? `${chineseName.slice(0, 10)}...` : chineseName}x${subNum}`

export type Product = ReturnType<typeof useProduct>

/**
 * Returns the product of a page, and the variant that the shopper is looking at, on which price, stock and buttons
 * depend. A product with variants is a series: only its variants can be bought.
 */
export function useProduct(promotion?: HermesContext & { hermesId: Id; hermesType: number }) {
  const query = useRoute<PageParams['ProductDetail']>().value
  const given = useGivenData('ProductDetail')

  const mpId = ref(query.mpId ?? '')
  const childMpId = query.childMpId || undefined
  const pageType = Number(query.pageType ?? 1)
  const isPoints = pageType === SearchPageType.points
  const hermes = promotion ?? promotionInQuery(query)

  /**
   * Station where the shopper picks up the goods of a neighbours' purchase. `undefined` until the station has loaded.
   */
  const station = shallowRef<ProductPlace>()
  const placeForPrices = () => station.value ?? getMapInfo()
  /**
   * Returns region and login as one text. Prices depend on both, and both may change while the shopper is on another
   * page.
   */
  const regionAndLogin = () => `${placeForPrices().regionCode} ${minCache.get('ut')}`

  const state = ref<'loading' | 'ready' | 'failed' | 'gone'>('loading')
  const refusal = ref('')
  const productInfo = shallowRef<ProductInfo>({})
  /**
   * Price and stock of the product. Until they have loaded, the page uses the data of the goods tile that the shopper
   * has tapped.
   */
  const priceAndStock = shallowRef<Partial<MpPriceStock>>(given)
  /** Whether a price has loaded at least once. The variant that the page shows is known from then on. */
  const baseInfoLoaded = ref(false)
  /**
   * Whether the product's price is known. Stays true while the price for a new region loads, and becomes false if that
   * region has none.
   */
  const isPriced = ref(false)
  /** Variants of a series (a product that has variants), and the series itself. */
  const skuMpIdList = shallowRef<ProductSku[]>()
  /** Variants of a series, without the series itself. */
  const skuList = computed(() =>
    (skuMpIdList.value ?? []).filter(({ serialProductVO }) => serialProductVO?.typeOfProduct !== productTypes.series),
  )
  const skuId = ref<Id>()
  /** Chosen parts of a combined product. */
  const chosenParts = shallowRef<CombineItem[]>()

  const typeOfProduct = computed(() => productInfo.value.productVO?.typeOfProduct ?? 0)
  /**
   * Id under which reviews, questions and sales are recorded. For a variant, this is the id of its series (the product
   * with all its variants).
   */
  const mainMpId = computed(() => productInfo.value.productVO?.merchantProductId ?? mpId.value)
  const isSeries = computed(() => typeOfProduct.value === productTypes.series)
  const isCombined = computed(() => typeOfProduct.value === productTypes.combined)

  const chosenSku = computed(() => skuList.value.find((one) => sameId(one.skuId, skuId.value)))
  const sku = computed<Partial<MpPriceStock & ProductSku>>(
    () => (isSeries.value && chosenSku.value) || priceAndStock.value,
  )
  /**
   * Whether the product is a series and none of its variants on offer is selected. Only variants have stock and can be
   * added to the cart.
   */
  const isSeriesWithoutVariant = computed(() => isSeries.value && !chosenSku.value)
  /** Whether the selected variant isn't among the variants on offer, such as after a change of the region. */
  const isNotOffered = computed(() => isSeriesWithoutVariant.value && !!skuId.value && !!skuMpIdList.value)
  const canSale = computed(() => {
    const { productVO } = productInfo.value
    return (!productVO || !!productVO.canSale) && !(skuMpIdList.value && !skuMpIdList.value.length)
  })
  const stockNumType = computed(() => {
    const isStockKnown = isPriced.value && !isCombined.value && !isSeriesWithoutVariant.value
    return isStockKnown && !(limitOrInfinity(sku.value.stockNum ?? 0) > 0) ? 2 : 1
  })
  const canAddCart = computed(
    () =>
      isCombined.value ||
      (isSeriesWithoutVariant.value ? skuList.value.some((one) => one.canAddCart) : !!sku.value.canAddCart),
  )

  const beginInfoRequest = newestOnly()
  async function loadInfo() {
    const isNewest = beginInfoRequest()
    const { data } = await getProductInfo({ mpId: mpId.value, type: productParts.page, childMpId })
    if (!isNewest()) return
    if (data && JSON.stringify(data) !== JSON.stringify(productInfo.value)) productInfo.value = data
    return data
  }

  const beginPriceRequest = newestOnly()
  let pricedRegionAndLogin: string | undefined
  let info: Promise<unknown> | undefined
  /** Loads the price of the product and of all its variants for the shopper's current place. */
  async function loadPrice() {
    const isNewest = beginPriceRequest()
    const loadedStation = station.value ?? (await loadPickupStation(hermes))
    station.value ??= loadedStation
    const requestedRegionAndLogin = regionAndLogin()
    const { areaCode, pricingMethod, ...others } = priceQueryFor({ isPoints, place: placeForPrices() })
    const request = {
      ids: [mpId.value],
      areaCode,
      pricingMethod,
      childMpId,
      hermesId: hermes?.hermesId,
    }
    const hermesTypeList = hermes ? [hermes.hermesType] : []
    const prices = searchResultMpPriceStockList({ ...request, ...others, hermesTypeList })
    // Waits for `info`, too, since `info` says whether the product is a series.
    const [{ data }] = await Promise.all([prices, info])
    const { data: skus } = isSeries.value ? await getProductSkuList(request) : {}
    const price = data?.[0]
    if (!isNewest()) return
    pricedRegionAndLogin = requestedRegionAndLogin
    if (!price) return removeOldPrice()
    if (isSeries.value) skuMpIdList.value = (skus ?? []).map((row) => withPromotionPrice(row, hermes))
    // Prefers the variant for which the page was opened, since `price.skuId` is always the default variant.
    const requestedVariant = skuList.value.find((one) => sameId(one.skuId, childMpId ?? query.skuId))
    skuId.value ??= requestedVariant?.skuId ?? price.skuId
    priceAndStock.value = withPromotionPrice(price, hermes)
    baseInfoLoaded.value = isPriced.value = true
    if (isCombined.value && !chosenParts.value) handleCombineChange(price.checkedCombine ?? [])
    if (Number.isNaN(sku.value.hermesPrice)) throw new Error('the promotion has no price')
  }

  /**
   * Removes the price for the previous region if the product has no price in the new region. The chosen variant stays.
   */
  function removeOldPrice() {
    if (isPricedForPlace(priceAndStock.value, placeForPrices())) return
    priceAndStock.value = {}
    const withoutPrice = ({ mpId, skuId, serialProductVO }: ProductSku) => ({
      mpId,
      skuId,
      serialProductVO,
      canAddCart: null,
    })
    skuMpIdList.value = skuMpIdList.value?.map(withoutPrice)
    isPriced.value = false
  }

  function handleLoadError(error: unknown) {
    if (state.value !== 'ready') {
      state.value = 'failed'
      refusal.value = messageOf(error) ?? ''
    }
    logUnlessRefused('product', error)
  }

  /** Reports that the price couldn't be loaded, and repeats the request in the background. */
  async function reportAndRetryPrice(error: unknown, report: typeof logUnlessRefused) {
    await info
    report('product price', error)
    retryPriceInBackground()
  }
  const retryPriceInBackground = () =>
    void runWithBackgroundRetries(() => loadPrice()).catch((error) => logUnlessRefused('product price', error))

  /** Loads the price again, since the shopper has chosen another region or returns after more than 30 minutes. */
  async function reloadPrice() {
    if (state.value === 'failed') return // a retry of the failed page loads the price, too
    try {
      await loadPrice()
    } catch (error) {
      showError(error)
      removeOldPrice()
      retryPriceInBackground()
    }
  }
  /**
   * Loads the product and its price. `maxWait` is the longest time in ms to wait for the price. A later price is added
   * when it arrives.
   */
  async function load(maxWait?: number) {
    /** Reports a missing price. Shoppers see a message about it only when the page opens, and not when it reloads. */
    const report = state.value === 'ready' ? logUnlessRefused : showRefusal
    if (state.value !== 'ready') state.value = 'loading'
    try {
      info = loadInfo()
      const price = loadPrice().catch((error) => reportAndRetryPrice(error, report))
      const priceOrTimeout = maxWait ? Promise.race([price, pause(maxWait)]) : price
      const [loadedInfo] = await Promise.all([info, priceOrTimeout])
      if (loadedInfo) state.value = 'ready'
      else if (!productInfo.value.productVO) state.value = 'gone'
    } catch (error) {
      handleLoadError(error)
    }
    return state.value === 'ready'
  }

  function selectVariant(chosen: ProductSku) {
    const others = skuMpIdList.value?.filter((one) => !sameId(one.skuId, chosen.skuId)) ?? []
    skuMpIdList.value = [...others, chosen]
    skuId.value = chosen.skuId
  }

  const materialGroupList = shallowRef<SkuChoice['materialGroupList']>([])
  const externalPrice = ref(0)
  function handleMaterialChange(groups: SkuChoice['materialGroupList'], price: number) {
    materialGroupList.value = groups
    externalPrice.value = price
  }

  const combineIds = computed(() => (chosenParts.value ?? []).map(({ subMpId }) => subMpId))
  function handleCombineChange(parts: CombineItem[] = []) {
    chosenParts.value = parts
    if (productInfo.value.productInfoVO?.combineType === combineTypes.chosen)
      externalPrice.value = parts.reduce((sum, { subAddPrice }) => sum + (subAddPrice ?? 0), 0)
  }

  /** Texts for the rows below the price. */
  const selectedInfo = computed(() => {
    const { merchantProdSecurityList, mpAttributes } = productInfo.value
    return {
      serves: merchantProdSecurityList?.map(({ title, contentPlain }) => ({ key: title, value: contentPlain })) ?? [],
      params:
        mpAttributes?.[1]?.map(({ attValue, selectValues }) => ({
          key: attValue,
          value: parseList(selectValues)
            .map(({ value }) => value)
            .join(','),
        })) ?? [],
      selects: sku.value.serialProductVO?.serialAttrList ?? [],
      checkedCombineStr: (chosenParts.value ?? []).map(combinePartText).join(','),
    }
  })

  return {
    query,
    given,
    mpId,
    mainMpId,
    childMpId,
    pageType,
    isPoints,
    hermes,
    station,
    placeForPrices,
    state,
    /** Server's reason for refusing to send the product. Empty if there is none. */
    refusal,
    productInfo,
    priceAndStock,
    baseInfoLoaded,
    isPriced,
    skuMpIdList,
    skuId,
    typeOfProduct,
    isSeries,
    isCombined,
    sku,
    /** Id of the chosen variant, or of the product if it has no variants. */
    shownId: computed(() => skuId.value ?? mpId.value),
    isNotOffered,
    canSale,
    stockNumType,
    canAddCart,
    load,
    handleLoadError,
    loadPrice,
    reloadPrice,
    isPriceOutdated: () => !!pricedRegionAndLogin && pricedRegionAndLogin !== regionAndLogin(),
    selectVariant,
    materialGroupList,
    externalPrice,
    handleMaterialChange,
    combineIds,
    handleCombineChange,
    selectedInfo,
  }
}
