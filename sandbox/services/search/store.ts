import type { SortOption, StoreResult } from '@/api/search'
import { storeSorts } from '@/api/codes/search'
import { findGoods, searchWordsOf, type SearchQuery } from './find'
import { toList, defineAlternatives, paginate, defineServices } from '../../service'
import { fullAddressOf, followerCountOf, stores, type Member, type Store } from '../../world'
import { goodsRow } from '../product/info'
import { metresTo, storeRow } from '../store/info'

/**
 * Whether a store is near enough to be found. With a `radius` in km, the shopper wants to visit a store, so its
 * delivery range doesn't matter. If there is a keyword as well, any distance is fine.
 */
function isNearEnough(store: Store, query: SearchQuery) {
  const range = query.radius ? (query.keyword ? Infinity : query.radius) : (store.delivery?.range ?? Infinity)
  return (metresTo(store, query) ?? 0) <= Number(range) * 1000
}

/** Whether a store matches the keyword by its name, its address or its goods. */
function matchesKeyword(store: Store, { keyword }: SearchQuery) {
  const words = searchWordsOf(keyword)
  const texts = `${store.name} ${fullAddressOf(store)}`.toLowerCase()
  return words.every((word) => texts.includes(word)) || findGoods({ keyword, storeId: store.id }).length > 0
}

function matchesFilters(store: Store, query: SearchQuery) {
  const { storeType, positiveRateRange, storeFlagRange, distributionTime, distance } = query
  return (
    (!storeType || Number(storeType) === (store.isOwn ? 2 : 1)) &&
    (!positiveRateRange || store.rate / 5 >= Number(positiveRateRange)) &&
    (!storeFlagRange || Math.round(store.rate) >= Number(storeFlagRange)) &&
    (!distributionTime || (!!store.delivery && store.delivery.minutes <= Number(distributionTime))) &&
    (!distance || (metresTo(store, query) ?? Infinity) <= Number(distance) * 1000)
  )
}

const sortByList: SortOption[] = [
  { sortTypeCode: storeSorts.usual, sortTypeShort: '综合', sortTypeDesc: '综合' },
  { sortTypeCode: 'storeRate_desc', sortTypeShort: '好评优先', sortTypeDesc: '好评优先' },
  { sortTypeCode: 'favoriteNum_desc', sortTypeShort: '人气最高', sortTypeDesc: '人气最高' },
]
const storeComparators: Record<string, (a: Store, b: Store) => number> = {
  [storeSorts.mostSold]: (a, b) => b.monthlySales - a.monthlySales,
  storeRate_desc: (a, b) => b.rate - a.rate,
  favoriteNum_desc: (a, b) => followerCountOf(b) - followerCountOf(a),
}

export const alternatives = defineAlternatives({
  'POST /search/frontapi/store/list': ({ data }, { body }) => {
    for (const row of data.dataList) row.storeType = row.storeType ? 2 : 1
    for (const row of data.dataList) if (row.distance) row.awayFrom = `约${Math.ceil(row.distance / 1000)}公里`
    if (Number(body.pageNum) > 1) delete data.sortByList
    data.isHaveNext = 1 // a real service may send 1 (more stores follow) even with the last page
  },
})

export default defineServices({
  'POST /search/frontapi/store/list': ({ body, member }): StoreResult => {
    const channels = toList(body.channelCodes ?? body.channelCode)
    const found = stores
      .filter((store) => (body.storeId ? store.id === Number(body.storeId) : isNearEnough(store, body)))
      .filter((store) => !channels.length || channels.includes(store.channelCode))
      .filter((store) => matchesKeyword(store, body) && matchesFilters(store, body))
      .toSorted(
        storeComparators[body.sortType] ?? ((a, b) => (metresTo(a, body) ?? a.id) - (metresTo(b, body) ?? b.id)),
      )
    const { rows, total } = paginate(found, { ...body, limit: undefined }) // the page size is in `pageSize`
    const isHaveNext = found.indexOf(rows.at(-1)!) < total - 1 && rows.length ? 1 : 0
    return { dataList: rows.map((store) => storeRowWithMatchingGoods(store, body, member)), isHaveNext, sortByList }
  },
})

/** Returns a store as the list shows it. If some of its goods match the keyword, the list shows these goods. */
function storeRowWithMatchingGoods(store: Store, query: SearchQuery, member?: Member) {
  const row = storeRow(store, query, member)
  const matchingGoods = query.keyword && row.productList ? findGoods({ keyword: query.keyword, storeId: store.id }) : []
  return matchingGoods.length ? { ...row, productList: matchingGoods.slice(0, 10).map(goodsRow) } : row
}
