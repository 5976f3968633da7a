import { computed, reactive, shallowRef, watch } from 'vue'
import type { CmsStoreCard } from '@/api/cms'
import { HermesType } from '@/api/codes/promotion'
import { salesChannels } from '@/api/codes/store'
import { searchList, storeList, type SearchGoods, type SearchResult, type SearchStore } from '@/api/search'
import { getStoreDetail } from '@/api/store'
import type { Id } from '@/api/types'
import { usePagedList, useRecord } from '@/hooks'
import { usePage } from '@/kit/pages'
import { addGoodsPrices, addLiveRooms } from '@/shop/goods/goods-details'
import type { GoodsRow } from '@/shop/goods/goods-settings'
import { usePricedGoodsList } from '@/shop/goods/use-goods-list'
import type { Priced } from '@/shop/goods/with-prices'
import { needsPickup, loadPickupStation, type ProductPlace } from '@/shop/product/product-promotion'
import { addDeliveryTerms, addProductPrices, addPromotionTags } from '@/shop/store/store-details'
import { getMapInfo, isPricedForPlace } from '@/store/shop'
import { logUnlessRefused } from '@/utils/failures'
import { runWithBackgroundRetries } from '@/utils/background-retries'
import type { SearchParams } from './search-params'

interface SearchOptions {
  params: SearchParams
  /** Kind of results. 0 means goods, 1 means stores. */
  type: number
  /** Whether other goods are recommended if the search finds nothing. */
  canRecommend: boolean
  /** Whether the store that sells the first product is shown above the goods. */
  hasStore: boolean
  /** Settings for requesting the prices of the goods. */
  prices: { isPoints: boolean; isForGroup: boolean }
  /** Neighbours' purchase in which the goods are bought. */
  group?: { hermesId?: Id; subType?: Id; hermesOrderCode?: Id }
}

/**
 * Returns the neighbours' purchase in which a product is bought. An id or subtype that the page doesn't know comes from
 * the product's row or its price.
 */
const neighbourPurchaseOf = (
  row: SearchGoods,
  { hermesId, subType, hermesOrderCode }: NonNullable<SearchOptions['group']>,
) => ({
  hermesType: HermesType.communityGroup,
  hermesOrderCode,
  get hermesId() {
    return hermesId || row.hermesId
  },
  get hermesSubType() {
    return Number(subType) ? subType : row.communityGroupSubType || row.hermesSubType || undefined
  },
})

/**
 * Returns the goods or stores that match a search, page by page. Prices and other details are added when they arrive.
 */
export function useSearchResults(getOptions: () => SearchOptions) {
  const options = computed(getOptions)
  /**
   * Data about the whole search, such as the sort orders. They come from the first page, except for the suggested store
   * and keywords.
   */
  const facts = shallowRef<Partial<SearchResult>>({})
  /** Store that is shown above the goods. `undefined` while the store is still loading, `null` if there is none. */
  const recommendStore = shallowRef<CmsStoreCard | null>()
  const isZero = computed(() => options.value.canRecommend && !!facts.value.zeroRecommendResult?.length)

  const goods = usePricedGoodsList<SearchGoods>(
    async (pageNum, pageSize) => {
      const { params, hasStore } = options.value
      const isNewest = beginSearchRequest()
      const { data: searchResult } = await searchList({ ...params, pageNum, pageSize })
      if (isNewest()) {
        const { o2oRecommendStore, hotwordsRecommended } = facts.value
        facts.value = {
          ...(pageNum === 1 ? searchResult : facts.value),
          // Keeps the first suggested store and the first suggested keywords, since later pages may suggest another
          // store and other keywords.
          o2oRecommendStore: o2oRecommendStore ?? nearbyStoreIn(searchResult),
          hotwordsRecommended: hotwordsRecommended?.length ? hotwordsRecommended : searchResult.hotwordsRecommended,
        }
        if (pageNum === 1 && hasStore) void loadRecommendedStore(searchResult, isNewest)
      }
      return { data: isZero.value ? searchResult.zeroRecommendResult : searchResult.productList }
    },
    { key: 'mpId', loads: 'later', addDetails: addGoodsDetails },
  )
  function addGoodsDetails(rows: Priced<GoodsRow>[]) {
    const { group } = options.value
    if (group) for (const row of rows) row.hermes = neighbourPurchaseOf(row, group)
    logDetailErrors(addLiveRooms(rows), addDeliveryTerms(rows as CmsStoreCard[], getMapInfo()))
    return loadGoodsPrices(rows)
  }

  /**
   * Station where the goods of a neighbours' purchase are picked up. Its region determines their price and stock. If no
   * station is found, this is the shopper's own place.
   */
  const station = useRecord<ProductPlace>(async () => {
    const { group } = options.value
    if (!group || Number(group.subType) === HermesType.communityDelivery) return
    const { hermesId } = group
    return { data: (await loadPickupStation({ hermesId, hermesSubType: HermesType.communityPickup })) ?? getMapInfo() }
  })
  watch(
    () => station.data?.regionCode,
    () => logDetailErrors(loadGoodsPrices(goods.items.filter(isForPickup))),
  )
  const isForPickup = ({ hermes }: GoodsRow) => needsPickup(hermes)
  async function loadGoodsPrices(rows: Priced<GoodsRow>[]) {
    const { prices, group } = options.value
    const priceOptions = { ...prices, hermesId: group?.hermesId }
    const pickupRows = rows.filter(isForPickup)
    const deliveredRows = rows.filter((row) => !isForPickup(row))
    for (const row of pickupRows) row.station = station.data
    await Promise.all([
      addGoodsPrices(deliveredRows, priceOptions),
      station.data && addGoodsPrices(pickupRows, { ...priceOptions, place: () => station.data }),
    ])
    // Some rows don't say that their goods must be picked up. If only the response with the prices says so, the prices
    // are loaded again for the pickup station.
    const newPickupRows = deliveredRows.filter((row) => isForPickup(row) && !isPricedForPlace(row, station.data))
    if (newPickupRows.length) await loadGoodsPrices(newPickupRows)
  }

  const stores = usePagedList<SearchStore>(
    async (pageNum, pageSize) => {
      const isNewest = beginSearchRequest()
      const { data } = await storeList({ ...options.value.params, pageNum, pageSize })
      const rows = data?.dataList ?? []
      for (const row of rows) row.optionTagList = []
      addStoreDetails(rows)
      if (pageNum === 1 && data?.sortByList && isNewest()) facts.value = { sortByList: data.sortByList }
      return rows
    },
    { key: 'storeId', loads: 'later' },
  )

  /** Called when a request begins. Returns a function that tells later whether the search is still the same. */
  function beginSearchRequest() {
    const { value } = options
    return () => value === options.value
  }

  function logDetailErrors(...details: Promise<unknown>[]) {
    for (const detail of details) detail.catch((error) => logUnlessRefused('search details', error))
  }
  const addStoreDetails = (rows: CmsStoreCard[]) =>
    logDetailErrors(
      runWithBackgroundRetries(() => addProductPrices(rows)),
      addPromotionTags(rows),
      addDeliveryTerms(rows, getMapInfo()),
    )

  function nearbyStoreIn({ o2oRecommendStore }: Partial<SearchResult>) {
    if (!o2oRecommendStore) return undefined
    // Sets the sales channel for which the store's delivery terms are loaded. The response may name another channel.
    const store = reactive({ ...o2oRecommendStore, channelCode: salesChannels.nearby })
    addStoreDetails([store])
    return store
  }

  /** Loads the store that sells the first product or, if it names none, the store that the search recommends. */
  async function loadRecommendedStore(
    { productList = [], recommendStore: recommended }: Partial<SearchResult>,
    isNewest: () => boolean,
  ) {
    const storeId = productList[0]?.storeId
    if (!storeId) return void (recommendStore.value = (recommended as CmsStoreCard) ?? null)
    const store = await loadStoreCard(storeId).catch((error) => logUnlessRefused('recommended store', error))
    if (isNewest()) recommendStore.value = store ?? null
  }

  async function loadStoreCard(storeId: Id): Promise<CmsStoreCard | undefined> {
    const { data } = await getStoreDetail({ storeId })
    if (!data) return
    const { rate, ...detail } = data
    const store: CmsStoreCard = { ...detail, storeId, storeRate: rate, optionTagList: [] }
    await Promise.all([
      addPromotionTags([store]).catch((error) => logUnlessRefused('tags of the recommended store', error)),
      addDeliveryTerms([store], getMapInfo()).catch((error) => {
        logUnlessRefused('delivery of the recommended store', error)
        store.channelCode = undefined // hides the delivery terms, which aren't known
      }),
    ])
    return store
  }

  const list = computed(() => (options.value.type ? stores : goods))
  const page = usePage()
  function startSearch(before?: SearchOptions) {
    // Keeps the sort orders of the last search, so that the menu doesn't flicker. Goods and stores have different ones.
    facts.value = before?.type === options.value.type ? { sortByList: facts.value.sortByList } : {}
    recommendStore.value = options.value.hasStore ? undefined : null
    void list.value.reset()
  }
  startSearch()
  watch(options, (_, before) => {
    page?.scrollTo(0)
    startSearch(before)
  })

  return { list, goods, stores, facts, isZero, recommendStore }
}
