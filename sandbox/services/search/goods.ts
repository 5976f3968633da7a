import { salesChannels } from '@/api/codes/store'
import type { AdInfo, HotSearchList, SearchGoods, SearchResult, SortOption } from '@/api/search'
import { goodsSorts, hotLabels, hotWordLinks, suggestTypes } from '@/api/codes/search'
import { deliveryModesOf, facetsOf, filterGoods } from './facets'
import { findGoods, searchWordsOf, type SearchQuery } from './find'
import { saveSearchWord, searchHistoryKeyOf } from './history'
import { toList, defineAlternatives, paginate, defineServices } from '../../service'
import {
  adverts,
  categories,
  clearSearchHistory,
  productAndSkuById,
  grouponById,
  findGrouponSelling,
  popularKeywords,
  pointsPriceOf,
  monthlySalesForPointsOf,
  products,
  reviewCountAndGoodRateOf,
  keywordSearchCounts,
  searchHistoryOf,
  storeById,
  type Member,
  type Product,
  type Sku,
} from '../../world'
import { barcodeOf, goodsRow } from '../product/info'
import { metresTo, storeRow } from '../store/info'

const sortByList: SortOption[] = [
  { sortTypeCode: goodsSorts.usual, sortTypeShort: '综合', sortTypeDesc: '综合' },
  { sortTypeCode: goodsSorts.cheapest, sortTypeShort: '价格从低到高', sortTypeDesc: '价格升序' },
  { sortTypeCode: goodsSorts.dearest, sortTypeShort: '价格从高到低', sortTypeDesc: '价格降序' },
]

const compareBySales = (a: Product, b: Product) => b.monthlySales - a.monthlySales

/**
 * Returns recommended goods: first those that are similar to the goods on the page, such as the product or the goods in
 * the cart, then the best sellers.
 */
function recommendedGoods(query: SearchQuery) {
  // A product page sends the id of its product as `merchantId`.
  const seen = [...toList(query.mpIds), query.merchantId].flatMap((id) => productAndSkuById(id)?.product ?? [])
  const sharedCategoryCount = ({ categoryIds }: Product) =>
    Math.max(0, ...seen.map((product) => categoryIds.filter((id) => product.categoryIds.includes(id)).length))
  return findGoods({ is_point_mp: query.is_point_mp, storeId: query.storeId })
    .filter((product) => !seen.includes(product))
    .toSorted((a, b) => sharedCategoryCount(b) - sharedCategoryCount(a) || compareBySales(a, b))
}

function searchResultRow(product: Product, query: SearchQuery): SearchGoods {
  const store = storeById(product.storeId)!
  const metres = store.delivery && metresTo(store, query)
  return {
    ...goodsRow(product),
    communityGroupSubType: (grouponById(query.promotionIds) ?? findGrouponSelling(product.id))?.subType,
    storeRate: store.rate,
    distributionTime: store.delivery?.minutes,
    distance: metres && metres / 1000,
    commentInfo: reviewCountAndGoodRateOf(product),
    pointVolume4sale: pointsPriceOf(product) && monthlySalesForPointsOf(product),
  }
}

/** Returns the most frequent search words. In a single-store app, only words that find something in this store. */
const hotWordsOfStore = (storeId: unknown) =>
  popularKeywords().filter((keyword) => !storeId || findGoods({ keyword, storeId }).length)

/** Returns words that narrow a search, taken from the categories of the goods that were found. */
function narrowerWords(goods: Product[], keyword: unknown) {
  const searchedFor = searchWordsOf(keyword)
  const names = categories
    .filter(({ level, id }) => level === 3 && goods.some(({ categoryIds }) => categoryIds.includes(id)))
    .flatMap(({ name }) => name.split('·'))
  // Categories for men and for women can have the same name, so each name is kept only once.
  const words = [...new Set(names)]
  return words.length > 1 ? words.filter((name) => !searchedFor.includes(name)).slice(0, 8) : []
}

/** Returns the nearby store that has the best match, with its matching goods. */
function bestNearbyStore(query: SearchQuery, member?: Member) {
  const goods = findGoods({ ...query, channelCode: salesChannels.nearby })
  const store = storeById(goods[0]?.storeId)
  if (!store) return undefined
  const own = goods.filter(({ storeId }) => storeId === store.id)
  // The app doesn't need this store's `channelCode`, since the store is always a nearby one.
  return { ...storeRow(store, query, member), channelCode: undefined, productList: own.slice(0, 10).map(goodsRow) }
}

/**
 * Returns goods to recommend after a search that has found nothing. They belong to the popular search word that has the
 * most characters in common with the keyword.
 */
function recommendationsForNoResult(query: SearchQuery, member?: Member): Partial<SearchResult> {
  const letters = [...new Set(String(query.keyword ?? ''))]
  const sharedLetterCount = (word: string) => letters.filter((letter) => word.includes(letter)).length
  const findByKeyword = (keyword: string) =>
    findGoods({ ...query, keyword, navCategoryIds: '', sortType: goodsSorts.usual }, member)
  const words = popularKeywords()
    .toSorted((a, b) => sharedLetterCount(b) - sharedLetterCount(a))
    .filter((word) => findByKeyword(word).length)
  const [zeroRecommendWord = '', ...others] = words
  return {
    zeroRecommendWord,
    zeroRecommendResult: words.length
      ? paginate(findByKeyword(zeroRecommendWord), query).rows.map((product) => searchResultRow(product, query))
      : [],
    maybeInterestedKeywords: others.slice(0, 8),
  }
}

function searchGoods(query: SearchQuery, member?: Member): SearchResult {
  const isFirstPage = Number(query.pageNum ?? 1) === 1
  if (isFirstPage) saveSearchWord(query)
  const all = findGoods(query, member)
  const { rows, total } = paginate(filterGoods(all, query, member), query)
  const productList = rows.map((product) => ({
    ...searchResultRow(product, query),
    ...variantFields(scannedSku(product, query)),
  }))
  const instead = total ? {} : recommendationsForNoResult(query, member)
  // Filters and suggestions concern the whole search, so only its first page has them.
  if (!isFirstPage) return { productList, totalCount: total, zeroRecommendResult: instead.zeroRecommendResult }
  const isEverywhere = !query.channelCode && !query.storeId
  const nearby = isEverywhere ? findGoods({ ...query, channelCode: salesChannels.nearby }, member) : []
  // Only a search of the whole shop offers a nearby store and narrower words.
  const offersFurtherSearches = !query.storeId && !query.channelCode && !query.promotionIds && !query.eanNos
  return {
    productList,
    totalCount: total,
    sortByList,
    ...facetsOf(all),
    distributionModes: deliveryModesOf([...all, ...nearby]),
    ...(query.eanNos && {
      salesAttributeResult: all.slice(0, 1).flatMap((product) => variantOptionsOf(product, query)),
    }),
    ...(offersFurtherSearches && total && query.keyword
      ? { o2oRecommendStore: bestNearbyStore(query, member), hotwordsRecommended: narrowerWords(all, query.keyword) }
      : {}),
    ...instead,
  }
}

const variantFields = (sku?: Sku) => sku && { mpId: sku.id, picUrl: sku.picture }
/** Returns the variant with the scanned barcode. `undefined` if the barcode is that of the whole product. */
const scannedSku = ({ skus }: Product, { eanNos }: SearchQuery) =>
  skus.find((sku) => toList(eanNos).includes(barcodeOf(sku)))
function variantOptionsOf(product: Product, query: SearchQuery) {
  const { options, skus } = product
  const { values } = scannedSku(product, query) ?? skus[0]
  return options.map(({ id, name }, index) => ({ id, name, attributeValues: [{ code: id, value: values[index] }] }))
}

/** Lists of frequent searches, with the main categories that belong to each. */
const hotListCategories: Record<string, string[]> = {
  美食榜: ['水果鲜花', '肉蛋蔬菜', '零食粮油', '酒水饮料'],
  穿搭榜: ['服饰内衣', '鞋靴箱包'],
  数码榜: ['手机数码'],
  生活榜: ['家居厨具', '美妆个护', '母婴玩具', '运动户外', '图书文具'],
}

function hotSearchLists(storeId: unknown): HotSearchList[] {
  const items = keywordSearchCounts
    .toSorted((a, b) => b.count - a.count)
    .flatMap(({ keyword, count, isNew }, index) => {
      const [first] = findGoods({ keyword, storeId })
      if (!first) return []
      const shelf = categories.find(({ id }) => id === first.categoryIds[0])!.name
      const label = isNew ? hotLabels.new : index < 5 ? hotLabels.hot : undefined
      const item = {
        id: index + 1,
        url: first.pictures[0],
        name: keyword,
        label,
        type: hotWordLinks.keyword,
        indexs: keyword,
        count,
      }
      return { shelf, item }
    })
  const hotListOf = (name: string, shelves?: string[]) => ({
    name,
    items: items.filter(({ shelf }) => shelves?.includes(shelf) ?? true).map(({ item }) => item),
  })
  // The shop of a single store shows only the first list. A single store has so few search words that the other lists
  // would repeat those of the first.
  const shelves = storeId ? [] : Object.entries(hotListCategories)
  const lists = [hotListOf('热搜总榜'), ...shelves.map(([name, shelves]) => hotListOf(name, shelves))]
  return lists.filter(({ items }) => items.length)
}

/**
 * Returns suggestions while a keyword is typed: frequent searches, and names of categories, products and brands. Each
 * suggestion finds something.
 */
function keywordSuggestions({ keyword, suggestType, storeId }: SearchQuery) {
  const typed = String(keyword ?? '')
    .trim()
    .toLowerCase()
  if (!typed) return []
  const words = [
    ...popularKeywords(),
    ...categories.flatMap(({ name }) => name.split('·')),
    ...products.map(({ name }) => name.split(' ')[1]),
    ...products.map(({ brand }) => brand),
  ]
  const fitting = [...new Set(words)].filter((word) => word.toLowerCase().includes(typed))
  const startsWithKeyword = (word: string) => Number(word.toLowerCase().startsWith(typed))
  return fitting
    .toSorted((a, b) => startsWithKeyword(b) - startsWithKeyword(a))
    .filter(
      (word) =>
        findGoods({ keyword: word, storeId, is_point_mp: Number(suggestType) === suggestTypes.points ? 1 : 0 }).length,
    )
    .slice(0, 10)
    .map((word) => ({ keyword: word }))
}

export const alternatives = defineAlternatives({
  // A real service may list a product as the variant that the keyword names. It may send an empty list as
  // `zeroRecommendResult` although something was found.
  'GET /search/frontapi/search/list'({ data }, { query }) {
    data.zeroRecommendResult ??= []
    const words = searchWordsOf(query.keyword)
    for (const row of data.productList ?? []) {
      const { skus } = productAndSkuById(row.mpId)!.product
      const named = skus.find(({ values }) => values.some((value) => words.includes(value)))
      Object.assign(row, { communityGroupSubType: 0 }, variantFields(named))
    }
  },
})

export default defineServices({
  'GET /search/frontapi/search/list': ({ query, member }) => searchGoods(query, member),
  'GET /search/frontapi/suggest/list': ({ query }) => keywordSuggestions(query),
  'GET /search/frontapi/history/list': ({ query }) => {
    const historyKey = searchHistoryKeyOf(query)
    return historyKey
      ? searchHistoryOf(historyKey)
          .slice(0, Number(query.count ?? 20))
          .map(({ keyword }) => ({ keyword }))
      : []
  },
  'GET /search/frontapi/history/delete': ({ query }) => {
    const historyKey = searchHistoryKeyOf(query)
    if (historyKey) clearSearchHistory(historyKey)
  },
  'GET /search/frontapi/hotRank/list': ({ query }) => hotSearchLists(query.storeId),
  'GET /search/frontapi/hotWord/list': ({ query }) => ({
    searchHotWordList: hotWordsOfStore(query.storeId)
      .slice(0, 8)
      .map((keyword) => ({ keyword })),
  }),
  // The list starts at a random word, so that each refresh shows other words.
  'GET /search/rest/searchHotWord': ({ query }) => {
    const words = popularKeywords().filter((keyword) => findGoods({ keyword, storeId: query.storeId }).length)
    const start = Math.floor(Math.random() * words.length)
    return [...words.slice(start), ...words.slice(0, start)]
      .slice(0, 12)
      .map((name) => ({ name, linkType: hotWordLinks.keyword }))
  },
  'GET /search/frontapi/recommend/mp/list': ({ query }) => {
    const { rows, total } = paginate(recommendedGoods(query), query)
    return { dataList: rows.map(goodsRow), totalCount: total }
  },

  'GET /search/ad/search': ({ query, member }): { adInfos: AdInfo[] } => {
    const matchesRequest = (wanted: unknown, value?: number) => (wanted ? Number(wanted) === value : !value)
    const found = adverts.filter(
      ({ space, id, categoryId, isForGuests }) =>
        space === Number(query.space) &&
        matchesRequest(query.id, id) &&
        matchesRequest(query.categoryId, categoryId) &&
        !(isForGuests && member),
    )
    return {
      adInfos: found.map(({ style, pictures }) => ({
        style,
        adMaterialList: pictures.map((picture) => ({ type: 1, material_content: { picture } })),
      })),
    }
  },
})
