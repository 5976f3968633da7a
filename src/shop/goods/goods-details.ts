import { productLivingList } from '@/api/live'
import { getPricesOfRows } from '@/api/price'
import { priceQuestion } from '@/store/shop'
import { insist } from '@/utils/insist'
import { writeOnto } from '@/shop/block/write-onto'
import type { GoodsRow } from './goods-settings'

/** What only other services know of goods. It is written onto their rows when it comes. */
export async function addGoodsPrices(rows: GoodsRow[], { isPoints = false, isForGroup = false } = {}): Promise<void> {
  if (!rows.length) return
  await insist(async () => {
    const { data } = await getPricesOfRows({
      ...priceQuestion({ isPoints }),
      queryHermesTag: 1,
      ignoreCommunityGroupon: isForGroup ? 0 : undefined,
      ids: rows.map(({ mpId }) => mpId),
    })
    writeOnto(rows, 'mpId', data, 'mpId')
  })
}

export async function addLiveRooms(rows: GoodsRow[]): Promise<void> {
  if (!rows.length) return
  const { data } = await productLivingList({ mpIds: rows.map(({ mpId }) => mpId) })
  const rooms = data?.map(({ mpId, liveId }) => ({ mpId, live: liveId }))
  writeOnto(rows, 'mpId', rooms, 'mpId')
}
