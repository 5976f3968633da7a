import type { HermesInfo } from '@/api/groupon'
import { getPricesOfRows } from '@/api/price'
import { hermesList, type HermesQuery } from '@/api/search'
import { reloadAt, usePagedList } from '@/hooks'
import { writeOnto } from '@/shop/block/write-onto'
import { priceQuestion } from '@/store/shop'
import { noteFailure } from '@/utils/failures'
import { insist } from '@/utils/insist'
import { serverTime } from '@/utils/server-time'

/** Until its price has come, goods show none. Each activity has prices of its own. */
async function addPrices({ id: hermesId, mpInfoList: goods = [] }: HermesInfo) {
  if (!goods.length) return
  await insist(async () => {
    const question = { ...priceQuestion(), ignoreCommunityGroupon: 0, hermesId }
    const { data } = await getPricesOfRows({ ...question, ids: goods.map(({ id }) => id) })
    writeOnto(goods, 'id', data, 'mpId')
  })
}

/** When an activity starts or ends next, as seen from its answer. */
export const nextChange = ({ startTime, endTime, currentTime, nowDate = currentTime }: HermesInfo) =>
  [startTime, endTime].find((time) => serverTime(time) > serverTime(nowDate!))

/** The activities that answer a question, page by page; without one there are none. */
export function useActivities(question: () => Omit<HermesQuery, 'pageNum' | 'pageSize'> | undefined) {
  const list = usePagedList<HermesInfo>(
    async (pageNum, pageSize) => {
      const asked = question()
      if (!asked) return []
      const { data } = await hermesList({ ...asked, pageNum, pageSize })
      const rows = data?.hermesInfoList ?? []
      for (const row of rows) addPrices(row).catch((error) => noteFailure('activity prices', error))
      return { data: rows, total: data?.totalCount }
    },
    { ask: 'later' },
  )
  reloadAt(() => list.items.map(nextChange), list.reload)
  return list
}
