import { computed, ref, shallowRef } from 'vue'
import { productParts, productTypes } from '@/api/codes/product'
import { HermesType } from '@/api/codes/promotion'
import { SearchPageType } from '@/api/codes/search'
import type { CombineItem, MpPriceStock } from '@/api/price'
import { combineTypes, searchResultMpPriceStockList } from '@/api/price'
import { getProductInfo, getProductSkuList } from '@/api/product'
import type { HermesContext, ProductInfo, ProductSku, SkuChoice } from '@/api/product'
import type { Id } from '@/api/types'
import { type PageParams, useGiven, useRoute } from '@/kit/pages'
import { getMapInfo, isPricedHere, priceQuestion } from '@/store/shop'
import { asLimit } from '@/utils/as-limit'
import { noteFailure, tellFailure, tellRefusal, wordsOf } from '@/utils/failures'
import { withPromotionPrice } from '@/utils/goods-price'
import { insist } from '@/utils/insist'
import { minCache } from '@/utils/min-cache'
import { newestOnly } from '@/utils/newest-only'
import { pause } from '@/utils/pause'
import { listIn } from '@/utils/request/json-text'
import { sameId } from '@/utils/same-id'
import { stationOf, type ProductPlace } from './product-promotion'

function hermesOf({ hermesId, hermesType, hermesSubType, hermesOrderCode }: PageParams['ProductDetail']) {
  const [type, subType] = [hermesType, hermesSubType].map((value) => Number(value ?? 0))
  if (!hermesId || !type || !(subType || type === HermesType.seckill)) return
  return { hermesId, hermesType: type, hermesSubType: subType, hermesOrderCode } satisfies HermesContext
}

const partText = ({ chineseName = '', subNum = 1 }: CombineItem) =>
  `${chineseName.length > 10 ? `${chineseName.slice(0, 10)}...` : chineseName}x${subNum}`

export type Product = ReturnType<typeof useProduct>

/**
 * The product of a page, and which SKU of it the shopper looks at. Price, stock and everything that follows from them
 * are worked out from that one SKU, so that no two of them can disagree.
 */
export function useProduct(promotion?: HermesContext & { hermesId: Id; hermesType: number }) {
  const query = useRoute<PageParams['ProductDetail']>().value
  const given = useGiven('ProductDetail')

  const mpId = ref(query.mpId ?? '')
  const childMpId = query.childMpId || undefined
  const pageType = Number(query.pageType ?? 1)
  const isPoints = pageType === SearchPageType.points
  const hermes = promotion ?? hermesOf(query)

  /** Where neighbours pick it up, once that is known. */
  const station = shallowRef<ProductPlace>()
  /** Its region decides on price and stock. */
  const place = () => station.value ?? getMapInfo()
  /** Prices are for a place and a member, and either may be another one when the shopper returns. */
  const situation = () => `${place().regionCode} ${minCache.get('ut')}`

  const state = ref<'loading' | 'ready' | 'failed' | 'gone'>('loading')
  const refusal = ref('')
  const productInfo = shallowRef<ProductInfo>({})
  /** At first what the tapped tile knew. */
  const priceAndStock = shallowRef<Partial<MpPriceStock>>(given)
  /** A price has come once, and has told which SKU is meant. */
  const baseInfoLoaded = ref(false)
  /** What it costs where the shopper is now is known. */
  const isPriced = ref(false)
  /** Of a series: what can be bought, and the same with the series itself. */
  const skuMpIdList = shallowRef<ProductSku[]>()
  const skuList = computed(() =>
    (skuMpIdList.value ?? []).filter(({ serialProductVO }) => serialProductVO?.typeOfProduct !== productTypes.series),
  )
  const skuId = ref<Id>()

  const typeOfProduct = computed(() => productInfo.value.productVO?.typeOfProduct ?? 0)
  /** What reviews, questions and sales belong to: of a variant its series, which may have to be told first. */
  const mainMpId = computed(() => productInfo.value.productVO?.merchantProductId ?? mpId.value)
  const isSeries = computed(() => typeOfProduct.value === productTypes.series)
  const isCombined = computed(() => typeOfProduct.value === productTypes.combined)

  const chosenSku = computed(() => skuList.value.find((one) => sameId(one.skuId, skuId.value)))
  const sku = computed<Partial<MpPriceStock & ProductSku>>(
    () => (isSeries.value && chosenSku.value) || priceAndStock.value,
  )
  /** A series has stock, and goes into the cart, by its SKUs: which one it is to be, the sheet asks. */
  const isOpenSeries = computed(() => isSeries.value && !chosenSku.value)
  /** The variant that is meant is none of those on offer. */
  const isNotOffered = computed(() => isOpenSeries.value && !!skuId.value && !!skuMpIdList.value)
  const canSale = computed(() => {
    const { productVO } = productInfo.value
    return (!productVO || !!productVO.canSale) && !(skuMpIdList.value && !skuMpIdList.value.length)
  })
  const stockNumType = computed(() => {
    const isKnown = isPriced.value && !isCombined.value && !isOpenSeries.value
    return isKnown && !(asLimit(sku.value.stockNum ?? 0) > 0) ? 2 : 1
  })
  const canAddCart = computed(
    () =>
      isCombined.value || (isOpenSeries.value ? skuList.value.some((one) => one.canAddCart) : !!sku.value.canAddCart),
  )

  const beginInfo = newestOnly()
  async function loadInfo() {
    const isNewest = beginInfo()
    const { data } = await getProductInfo({ mpId: mpId.value, type: productParts.page, childMpId })
    if (!isNewest()) return
    if (data && JSON.stringify(data) !== JSON.stringify(productInfo.value)) productInfo.value = data
    return data
  }

  const beginPrice = newestOnly()
  let pricedFor: string | undefined
  /** Of the whole product in the place where the shopper is now: all SKUs change at once. */
  async function loadPrice() {
    const isNewest = beginPrice()
    const found = station.value ?? (await stationOf(hermes))
    station.value ??= found
    const askedFor = situation()
    const { areaCode, pricingMethod, ...others } = priceQuestion({ isPoints, place: place() })
    const asked = {
      ids: [mpId.value],
      areaCode,
      pricingMethod,
      childMpId,
      hermesId: hermes?.hermesId,
    }
    const hermesTypeList = hermes ? [hermes.hermesType] : []
    const prices = searchResultMpPriceStockList({ ...asked, ...others, hermesTypeList })
    // Whether it is a series is known by then.
    const [{ data }] = await Promise.all([prices, info])
    const { data: skus } = isSeries.value ? await getProductSkuList(asked) : {}
    const price = data?.[0]
    if (!isNewest()) return
    pricedFor = askedFor
    if (!price) return forgetOldPrice()
    if (isSeries.value) skuMpIdList.value = (skus ?? []).map((row) => withPromotionPrice(row, hermes))
    // The price names the usual variant, also where the page is about another.
    const own = skuList.value.find((one) => sameId(one.skuId, childMpId ?? query.skuId))
    skuId.value ??= own?.skuId ?? price.skuId
    priceAndStock.value = withPromotionPrice(price, hermes)
    baseInfoLoaded.value = isPriced.value = true
    if (isCombined.value && !chosenParts.value) handleCombineChange(price.checkedCombine ?? [])
    if (Number.isNaN(sku.value.hermesPrice)) throw new Error('the promotion has no price')
  }

  /** A region that tells no price doesn't get that of the last one. The chosen variant stays. */
  function forgetOldPrice() {
    if (isPricedHere(priceAndStock.value, place())) return
    priceAndStock.value = {}
    const asUnpriced = ({ mpId, skuId, serialProductVO }: ProductSku) => ({
      mpId,
      skuId,
      serialProductVO,
      canAddCart: null,
    })
    skuMpIdList.value = skuMpIdList.value?.map(asUnpriced)
    isPriced.value = false
  }

  function fail(error: unknown) {
    if (state.value !== 'ready') {
      state.value = 'failed'
      refusal.value = wordsOf(error) ?? ''
    }
    noteFailure('product', error)
  }

  let info: Promise<unknown> | undefined
  /** A product whose price isn't known yet can be read about all the same. */
  async function askPriceAgain(error: unknown, end: typeof noteFailure) {
    await info
    end('product price', error)
    insistOnPrice()
  }
  const insistOnPrice = () => void insist(() => loadPrice()).catch((error) => noteFailure('product price', error))

  /** The shopper is in another region, where the price that is shown doesn't hold. */
  async function followPlace() {
    if (state.value === 'failed') return // another try asks for all of it
    try {
      await loadPrice()
    } catch (error) {
      tellFailure(error)
      forgetOldPrice()
      insistOnPrice()
    }
  }
  /**
   * Without a record there is nothing to show; one that is here stays when it can't be had anew. Where `mostWait` is
   * given, a price that takes longer follows later.
   */
  async function load(mostWait?: number) {
    /** Why its page opens without a price is told once. */
    const end = state.value === 'ready' ? noteFailure : tellRefusal
    if (state.value !== 'ready') state.value = 'loading'
    try {
      info = loadInfo()
      const price = loadPrice().catch((error) => askPriceAgain(error, end))
      const inTime = mostWait ? Promise.race([price, pause(mostWait)]) : price
      const [found] = await Promise.all([info, inTime])
      if (found) state.value = 'ready'
      else if (!productInfo.value.productVO) state.value = 'gone'
    } catch (error) {
      fail(error)
    }
    return state.value === 'ready'
  }

  function choose(chosen: ProductSku) {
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

  const chosenParts = shallowRef<CombineItem[]>()
  const combineIds = computed(() => (chosenParts.value ?? []).map(({ subMpId }) => subMpId))
  function handleCombineChange(parts: CombineItem[] = []) {
    chosenParts.value = parts
    if (productInfo.value.productInfoVO?.combineType === combineTypes.chosen)
      externalPrice.value = parts.reduce((sum, { subAddPrice }) => sum + (subAddPrice ?? 0), 0)
  }

  /** What the rows under the price tell. */
  const selectedInfo = computed(() => {
    const { merchantProdSecurityList, mpAttributes } = productInfo.value
    return {
      serves: merchantProdSecurityList?.map(({ title, contentPlain }) => ({ key: title, value: contentPlain })) ?? [],
      params:
        mpAttributes?.[1]?.map(({ attValue, selectValues }) => ({
          key: attValue,
          value: listIn(selectValues)
            .map(({ value }) => value)
            .join(','),
        })) ?? [],
      selects: sku.value.serialProductVO?.serialAttrList ?? [],
      checkedCombineStr: (chosenParts.value ?? []).map(partText).join(','),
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
    place,
    state,
    /** Why the server hasn't told anything of the product. */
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
    /** The SKU, or the product that has none. */
    shownId: computed(() => skuId.value ?? mpId.value),
    isNotOffered,
    canSale,
    stockNumType,
    canAddCart,
    load,
    fail,
    loadPrice,
    followPlace,
    isPriceOld: () => !!pricedFor && pricedFor !== situation(),
    choose,
    materialGroupList,
    externalPrice,
    handleMaterialChange,
    combineIds,
    handleCombineChange,
    selectedInfo,
  }
}
