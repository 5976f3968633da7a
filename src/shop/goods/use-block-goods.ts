import { reactive, toRaw, watch } from 'vue'
import { queryModuleProduct } from '@/api/cms'
import { searchResultMpPriceStockList } from '@/api/price'
import type { Id } from '@/api/types'
import { type PagedList, useGoodsReload } from '@/hooks'
import { priceQueryFor, getMapInfo } from '@/store/shop'
import { batchRequests } from '@/utils/batch-requests'
import { GoodsPriceModel } from '@/utils/goods-price'
import { toPageOfRows, useBlockRows } from '@/shop/block/block-rows'
import { usePromotionPriceReload, removePricesOfOtherRegions, emptyPromotionFields } from './goods-details'
import type { GoodsRow } from './goods-settings'

interface GoodsPage {
  rows: GoodsRow[] | null | undefined
  hasMore: boolean | undefined
}

export async function loadBlockGoods({
  itemsPerPage = 12,
  ...query
}: {
  moduleId: Id
  currentPage: number
  itemsPerPage?: number
  pageType: number
  storeId?: Id
  categoryId?: Id
}) {
  const { regionCode, longitude, latitude } = getMapInfo()
  const place = { areaCode: regionCode, longitude, latitude }
  const { data } = await queryModuleProduct({ itemsPerPage, ...query, ...place })
  // A missing `minPrice` would show "--" for ever, since nothing loads it later.
  for (const row of data?.listObj ?? []) row.minPrice ??= 0
  const pages = data?.totalPage ?? (data?.total ?? 0) / itemsPerPage
  return { ...data, rows: data?.listObj, hasMore: pages > query.currentPage }
}

/**
 * Returns the goods of a block, page by page. New goods are shown before their prices and stock have loaded. When the
 * list reloads, the old goods stay until the new ones have loaded with their prices.
 */
export function useBlockGoods(
  moduleId: number | undefined,
  { isPoints, hasTags = true, key }: { isPoints: boolean; hasTags?: boolean; key?: keyof GoodsRow & string },
  load: (page: number) => Promise<GoodsPage>,
): PagedList<GoodsRow> {
  const list: PagedList<GoodsRow> = useBlockRows<GoodsRow>(
    moduleId,
    async (page) => {
      const { rows, hasMore } = await load(page)
      for (const row of rows ?? []) Object.assign(row, new GoodsPriceModel())
      return toPageOfRows(rows, hasMore, () => addPrices(rows ?? []))
    },
    key,
  )

  const addPrices = batchRequests(async (rows: GoodsRow[]) => {
    if (!rows.length) return
    const query = priceQueryFor({ isPoints })
    const { data } = await searchResultMpPriceStockList({
      ...query,
      queryHermesTag: hasTags ? 1 : undefined,
      ids: rows.map(({ mpId }) => mpId),
    })
    const prices = new Map(data?.map((price) => [String(price.mpId), price]))
    // Updates the same goods on earlier pages of the list, too, unless the shopper has changed the region meanwhile.
    const others = query.areaCode === getMapInfo().regionCode ? toRaw(list.items) : []
    for (const row of [...others, ...rows]) {
      const price = prices.get(String(row.mpId))
      if (price) Object.assign(reactive(row), emptyPromotionFields, price)
    }
  })
  usePromotionPriceReload(() => list.items, addPrices)
  watch(
    () => list.state,
    (state) => state === 'failed' && removePricesOfOtherRegions(list.items),
  )
  // A block with a `moduleId` needs no reload of its own, since its whole page reloads and creates the block again.
  if (moduleId === undefined) useGoodsReload(list.reload)
  return list
}
