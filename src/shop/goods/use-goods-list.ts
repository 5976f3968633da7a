import { watch } from 'vue'
import type { Id } from '@/api/types'
import { type ListOptions, type PagedList, useGoodsReload, usePagedList } from '@/hooks'
import { usePromotionPriceReload, removePricesOfOtherRegions } from './goods-details'
import { type Priced, withOldPricesWhileLoading } from './with-prices'

interface Options<Row> extends ListOptions<Priced<Row>> {
  /** Loads prices and other details, and writes them onto the rows. If missing, `addGoodsPrices` does so. */
  addDetails?: (rows: Priced<Row>[]) => Promise<unknown>
}

/**
 * Returns a list of goods with their prices, which reload when a promotion begins or ends. The whole list reloads when
 * the shopper chooses another region, except with `loads: 'later'`.
 */
export function usePricedGoodsList<Row extends { mpId: Id }>(
  load: (page: number, size: number) => Promise<{ data?: Row[] | null; total?: number }>,
  { addDetails, ...options }: Options<Row> = {},
): PagedList<Priced<Row>> {
  const list: PagedList<Priced<Row>> = usePagedList<Priced<Row>>(async (page, size) => {
    const response = await load(page, size)
    const key = list.key as keyof Row
    return { ...response, data: withOldPricesWhileLoading(response.data ?? [], list.items, { key, addDetails }) }
  }, options)

  usePromotionPriceReload(() => list.items, addDetails)
  watch(
    () => list.state,
    (state) => state === 'failed' && removePricesOfOtherRegions(list.items),
  )
  // Lists with `loads: 'later'` handle a new region themselves. Lists that reload whenever their page is shown needn't
  // reload here when the shopper returns to the page.
  const { loads } = options
  if (loads !== 'later') useGoodsReload((isReturn) => (isReturn && loads !== 'once') || list.reload())
  return list
}
