import type { HermesInfo } from '@/api/groupon'
import { searchResultMpPriceStockList } from '@/api/price'
import { hermesList, type HermesQuery } from '@/api/search'
import type { PositionInfo } from '@/api/types'
import { reloadAt, usePagedList } from '@/hooks'
import { writeOnto } from '@/shop/block/write-onto'
import { isPickup } from '@/shop/product/product-promotion'
import { priceQuestion } from '@/store/shop'
import { noteFailure } from '@/utils/failures'
import { insist } from '@/utils/insist'
import { serverTime } from '@/utils/server-time'

/** Until its price has come, goods show none. Each activity has prices of its own: at the station, where it is picked up. */
async function addPrices({ id: hermesId, subType, mpInfoList: goods = [] }: HermesInfo, station?: PositionInfo | null) {
  if (!goods.length) return
  await insist(async () => {
    const place = (isPickup({ hermesSubType: subType }) && station) || undefined
    const question = { ...priceQuestion({ place }), ignoreCommunityGroupon: 0, hermesId }
    const { data } = await searchResultMpPriceStockList({ ...question, ids: goods.map(({ id }) => id) })
    writeOnto(goods, 'id', data, 'mpId')
  })
}

/** When an activity starts or ends next, as seen from its answer. */
export const nextChange = ({ startTime, endTime, currentTime, nowDate = currentTime }: HermesInfo) =>
  [startTime, endTime].find((time) => serverTime(time) > serverTime(nowDate!))

/** The activities that answer a question, page by page; without one there are none. */
export function useActivities(
  question: () => Omit<HermesQuery, 'pageNum' | 'pageSize'> | undefined,
  station: () => PositionInfo | null | undefined,
) {
  const list = usePagedList<HermesInfo>(
    async (pageNum, pageSize) => {
      const asked = question()
      if (!asked) return []
      const { data } = await hermesList({ ...asked, pageNum, pageSize })
      const rows = data?.hermesInfoList ?? []
      for (const row of rows) addPrices(row, station()).catch((error) => noteFailure('activity prices', error))
      return { data: rows, total: data?.totalCount }
    },
    { ask: 'later' },
  )
  reloadAt(() => list.items.map(nextChange), list.reload)
  return list
}
