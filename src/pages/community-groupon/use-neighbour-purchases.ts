import type { HermesInfo } from '@/api/groupon'
import { searchResultMpPriceStockList } from '@/api/price'
import { hermesList, type HermesQuery } from '@/api/search'
import type { PositionInfo } from '@/api/types'
import { reloadAt, usePagedList } from '@/hooks'
import { assignByKey } from '@/shop/block/assign-by-key'
import { needsPickup } from '@/shop/product/product-promotion'
import { priceQueryFor } from '@/store/shop'
import { logUnlessRefused } from '@/utils/failures'
import { runWithBackgroundRetries } from '@/utils/background-retries'
import { parseServerTime } from '@/utils/server-time'

/**
 * Loads the prices of the goods in a neighbours' purchase, which has its own prices. For pickup, they also depend on
 * the station.
 */
async function addPrices({ id: hermesId, subType, mpInfoList: goods = [] }: HermesInfo, station?: PositionInfo | null) {
  if (!goods.length) return
  await runWithBackgroundRetries(async () => {
    const place = (needsPickup({ hermesSubType: subType }) && station) || undefined
    const priceQuery = { ...priceQueryFor({ place }), ignoreCommunityGroupon: 0, hermesId }
    const { data } = await searchResultMpPriceStockList({ ...priceQuery, ids: goods.map(({ id }) => id) })
    assignByKey(goods, 'id', data, 'mpId')
  })
}

/**
 * Returns the next time at which a neighbours' purchase starts or ends, or `undefined` if it has ended. The server's
 * time in the response counts as now.
 */
export const nextStartOrEndOf = ({ startTime, endTime, currentTime, nowDate = currentTime }: HermesInfo) =>
  [startTime, endTime].find((time) => parseServerTime(time) > parseServerTime(nowDate!))

/**
 * Returns the neighbours' purchases that match `query`, as a paged list. The caller makes the first request, by
 * `reload` or `reset`. The list is empty while `query` returns `undefined`.
 */
export function useNeighbourPurchases(
  query: () => Omit<HermesQuery, 'pageNum' | 'pageSize'> | undefined,
  station: () => PositionInfo | null | undefined,
) {
  const list = usePagedList<HermesInfo>(
    async (pageNum, pageSize) => {
      const currentQuery = query()
      if (!currentQuery) return []
      const { data } = await hermesList({ ...currentQuery, pageNum, pageSize })
      const rows = data?.hermesInfoList ?? []
      for (const row of rows) addPrices(row, station()).catch((error) => logUnlessRefused('activity prices', error))
      return { data: rows, total: data?.totalCount }
    },
    { loads: 'later' },
  )
  reloadAt(() => list.items.map(nextStartOrEndOf), list.reload)
  return list
}
