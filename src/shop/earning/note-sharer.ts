import { shareParam } from '@/api/common'
import type { Query } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/**
 * Whoever shared a page has a part in what is bought: the checkout reads it from the cache. Answers with what the share
 * code of the page was made for.
 */
export async function noteSharer({ makerNum, shareUserId, shareCode, scene }: Query) {
  if (makerNum) minCache.set('makerNum', makerNum)
  if (shareUserId) minCache.set('shareUserId', shareUserId)
  if (shareCode) minCache.set('shareCode', shareCode)
  if (!scene) return
  // A printed code holds no more than a share code.
  const { data } = await shareParam({ shareCode: scene })
  const shared = JSON.parse(data.bizValue)
  minCache.set('makerNum', makerNum ?? shared.makerNum)
  minCache.set('shareUserId', shareUserId ?? shared.shareUserId)
  return shared
}
