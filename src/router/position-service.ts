import { noRecordIfRefused } from '@/api/requests'
import { storeSorts } from '@/api/codes/search'
import { storeList } from '@/api/search'
import type { PositionInfo } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { isSingleStore, saveChosenStore, getMapInfo } from '@/store/shop'
import { minCache } from '@/utils/min-cache'

/** Returns whether a store serves this place. Rejects if the request fails, since the app then doesn't know. */
export async function checkPositionService({ longitude, latitude }: PositionInfo, tip?: 'toast'): Promise<boolean> {
  const { data } = await storeList({ longitude, latitude, pageNum: 1, pageSize: 1 })
  const isServed = !!data?.dataList?.length
  if (!isServed && tip === 'toast') showToast({ title: '当前位置暂无门店服务', icon: 'none' })
  return isServed
}

/**
 * If the app shows a single store instead of the whole mall, chooses the nearest store, unless one is chosen already.
 * Returns false if no store serves the shopper's place. The shopper then has to choose another place.
 */
export async function ensureStoreChosen(): Promise<boolean> {
  if (!isSingleStore() || minCache.get('store')?.storeId) return true
  const { longitude, latitude } = getMapInfo()
  const { data } = await storeList({ longitude, latitude, sortType: storeSorts.usual, pageNum: 1, pageSize: 1 })
  const nearest = data?.dataList?.[0]
  if (nearest) saveChosenStore(nearest)
  return !!nearest
}

/**
 * Forgets the chosen store if it has closed for good, and returns whether it has. Otherwise nearly all requests would
 * fail, since they contain the store. Its own record may be missing only for a while, so the store counts as closed
 * only if the search for stores doesn't find it either.
 */
export async function forgetClosedStore(): Promise<boolean> {
  const storeId = minCache.get('store')?.storeId
  if (!storeId) return false
  const { getStoreDetail } = await import('@/api/store')
  if ((await getStoreDetail({ storeId }).catch(noRecordIfRefused)).data) return false
  const { longitude, latitude } = getMapInfo()
  const { data } = await storeList({ storeId, longitude, latitude, pageNum: 1, pageSize: 1 })
  const isClosed = !data?.dataList?.length && minCache.get('store')?.storeId === storeId
  if (isClosed) minCache.delete('store')
  return isClosed
}
