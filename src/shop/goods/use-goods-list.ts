import { watch } from 'vue'
import type { Id } from '@/api/types'
import { type ListOptions, type PagedList, useNewPlace, usePagedList } from '@/hooks'
import { followPrices, forgetOldPrices } from './goods-details'
import { type Priced, withPrices } from './with-prices'

interface Options<Row> extends ListOptions<Priced<Row>> {
  /** Writes the prices onto new rows, unless they are asked for in the usual way, and what else only other services know. */
  complete?: (rows: Priced<Row>[]) => Promise<unknown>
}

/**
 * A list of goods with their prices: it asks for them, also when a promotion begins or ends and when the shopper has chosen
 * another region, and gives up those of the old one. Where they can't be had, the goods stay as they were shown.
 */
export function useGoodsList<Row extends { mpId: Id }>(
  load: (page: number, size: number) => Promise<{ data?: Row[] | null; total?: number }>,
  { complete, ...options }: Options<Row> = {},
): PagedList<Priced<Row>> {
  const list: PagedList<Priced<Row>> = usePagedList<Priced<Row>>(async (page, size) => {
    const reply = await load(page, size)
    const key = list.key as keyof Row
    return { ...reply, data: withPrices(reply.data ?? [], list.items, { key, complete }) }
  }, options)

  followPrices(() => list.items, complete)
  watch(
    () => list.state,
    (state) => state === 'failed' && forgetOldPrices(list.items),
  )
  // The others ask at each show, or know of the place by themselves.
  const { ask } = options
  if (ask !== 'later') useNewPlace((isReturn) => (isReturn && ask !== 'once') || list.reload())
  return list
}
