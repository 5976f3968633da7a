import { shareParam } from '@/api/common'
import { minCache } from '@/utils/min-cache'
import type { Product } from '@/shop/product/use-product'

/** Whoever shared the product has a part in what is bought: the checkout reads it from the cache. */
export async function noteSharer({ query, mpId }: Product): Promise<void> {
  const { makerNum, shareUserId, shareCode, scene } = query
  if (makerNum) minCache.set('makerNum', makerNum)
  if (shareUserId) minCache.set('shareUserId', shareUserId)
  if (shareCode) minCache.set('shareCode', shareCode)
  if (!scene) return
  // A printed code holds no more than a share code.
  const { data } = await shareParam({ shareCode: scene })
  const shared = JSON.parse(data.bizValue)
  minCache.set('makerNum', makerNum ?? shared.makerNum)
  minCache.set('shareUserId', shareUserId ?? shared.shareUserId)
  mpId.value = shared.mpId ?? shared
}
