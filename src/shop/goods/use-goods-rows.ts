import { reactive, toRaw, watch } from 'vue'
import { queryModuleProduct } from '@/api/cms'
import { searchResultMpPriceStockList } from '@/api/price'
import type { Id } from '@/api/types'
import { type PagedList, useNewPlace } from '@/hooks'
import { priceQuestion, getMapInfo } from '@/store/shop'
import { gather } from '@/utils/gather'
import { GoodsPriceModel } from '@/utils/goods-price'
import { pageOf, useBlockRows } from '@/shop/block/rows'
import { followPrices, forgetOldPrices, noPromotion } from './goods-details'
import type { GoodsRow } from './goods-settings'

interface GoodsPage {
  rows: GoodsRow[] | null | undefined
  hasMore: boolean | undefined
}

/** A page of the goods that the retailer has chosen for a module. */
export async function askModuleGoods({
  itemsPerPage = 12,
  ...question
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
  const { data } = await queryModuleProduct({ itemsPerPage, ...question, ...place })
  const pages = data?.totalPage ?? (data?.total ?? 0) / itemsPerPage
  return { ...data, rows: data?.listObj, hasMore: pages > question.currentPage }
}

/**
 * The goods of a block, page by page. They show at once; the prices and the stock of the shopper's area are asked for
 * all of a page together and laid over the rows when they come.
 */
export function useGoodsRows(
  moduleId: number | undefined,
  { isPoints, hasTags = true, key }: { isPoints: boolean; hasTags?: boolean; key?: keyof GoodsRow & string },
  load: (page: number) => Promise<GoodsPage>,
): PagedList<GoodsRow> {
  const list: PagedList<GoodsRow> = useBlockRows<GoodsRow>(
    moduleId,
    async (page) => {
      const { rows, hasMore } = await load(page)
      for (const row of rows ?? []) Object.assign(row, new GoodsPriceModel())
      return pageOf(rows, hasMore, () => addPrices(rows ?? []))
    },
    key,
  )

  const addPrices = gather(async (rows: GoodsRow[]) => {
    if (!rows.length) return
    const question = priceQuestion({ isPoints })
    const { data } = await searchResultMpPriceStockList({
      ...question,
      queryHermesTag: hasTags ? 1 : undefined,
      ids: rows.map(({ mpId }) => mpId),
    })
    const prices = new Map(data?.map((price) => [String(price.mpId), price]))
    // The same goods may stand on an earlier page too, or be those of another region by now.
    const others = question.areaCode === getMapInfo().regionCode ? toRaw(list.items) : []
    for (const row of [...others, ...rows]) {
      const price = prices.get(String(row.mpId))
      if (price) Object.assign(reactive(row), noPromotion, price)
    }
  })
  followPrices(() => list.items, addPrices)
  watch(
    () => list.state,
    (state) => state === 'failed' && forgetOldPrices(list.items),
  )
  // The blocks of a page are made anew with it.
  if (moduleId === undefined) useNewPlace(list.reload)
  return list
}
