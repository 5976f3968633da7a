import { refusedIsNone } from '@/api/ask'
import { storeSorts } from '@/api/codes/search'
import { storeList } from '@/api/search'
import type { PositionInfo } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { isSingleStore, shopIn, getMapInfo } from '@/store/shop'
import { minCache } from '@/utils/min-cache'

/** Whether a store serves the place. A failed request rejects, so that nobody takes it for a no. */
export async function checkPositionService({ longitude, latitude }: PositionInfo, tip?: 'toast'): Promise<boolean> {
  const { data } = await storeList({ longitude, latitude, pageNum: 1, pageSize: 1 })
  const isServed = !!data?.dataList?.length
  if (!isServed && tip === 'toast') showToast({ title: '当前位置暂无门店服务', icon: 'none' })
  return isServed
}

/**
 * The app of a single store begins with the nearest one. False when none serves the place: then the shopper has to
 * choose another.
 */
export async function settleStore(): Promise<boolean> {
  if (!isSingleStore() || minCache.get('store')?.storeId) return true
  const { longitude, latitude } = getMapInfo()
  const { data } = await storeList({ longitude, latitude, sortType: storeSorts.usual, pageNum: 1, pageSize: 1 })
  const nearest = data?.dataList?.[0]
  if (nearest) shopIn(nearest)
  return !!nearest
}

/**
 * Nearly all that is asked for names the chosen store: once that has closed for good, nobody gets an answer with it. A
 * refusal alone may pass: the search, which isn't asked in its name, must know of no such store either.
 */
export async function leaveClosedStore(): Promise<boolean> {
  const storeId = minCache.get('store')?.storeId
  if (!storeId) return false
  const { getStoreDetail } = await import('@/api/store')
  if ((await getStoreDetail({ storeId }).catch(refusedIsNone)).data) return false
  const { longitude, latitude } = getMapInfo()
  const { data } = await storeList({ storeId, longitude, latitude, pageNum: 1, pageSize: 1 })
  const isClosed = !data?.dataList?.length && minCache.get('store')?.storeId === storeId
  if (isClosed) minCache.delete('store')
  return isClosed
}
