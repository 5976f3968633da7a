import type { SortOption, StoreResult } from '@/api/search'
import { listOf, pageOf, services } from '../../service'
import { stores, type Store } from '../../world'
import { metresTo, storeRow } from '../store/info'

/** Shops nearby only as far as they deliver; those that send everywhere always. */
function reaches(store: Store, asked: Record<string, any>) {
  const metres = metresTo(store, asked)
  return !store.delivery || metres === undefined || metres <= Number(asked.radius ?? store.delivery.range) * 1000
}

const sortByList: SortOption[] = [
  { sortTypeCode: 'interation', sortTypeDesc: '综合排序' },
  { sortTypeCode: 'storeRate_desc', sortTypeDesc: '好评优先' },
  { sortTypeCode: 'favoriteNum_desc', sortTypeDesc: '人气最高' },
]
const sortings: Record<string, (a: Store, b: Store) => number> = {
  volume4sale_desc: (a, b) => b.monthlySales - a.monthlySales,
  storeRate_desc: (a, b) => b.rate - a.rate,
  favoriteNum_desc: (a, b) => b.favoriteNum - a.favoriteNum,
}

export default services({
  'POST /search/frontapi/store/list': ({ body }): StoreResult => {
    const channels = listOf(body.channelCodes ?? body.channelCode)
    const found = stores
      .filter((store) => reaches(store, body) && (!channels.length || channels.includes(store.channelCode)))
      .filter(({ name }) => name.toLowerCase().includes(String(body.keyword ?? '').toLowerCase()))
      .toSorted(sortings[body.sortType] ?? ((a, b) => (metresTo(a, body) ?? a.id) - (metresTo(b, body) ?? b.id)))
    const { rows, total } = pageOf(found, body)
    const isHaveNext = found.indexOf(rows.at(-1)!) < total - 1 && rows.length ? 1 : 0
    return { dataList: rows.map((store) => storeRow(store, body)), isHaveNext, sortByList }
  },
})
