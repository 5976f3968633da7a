import { shareCreate, type ShareData } from '@/api/share'
import type { Id } from '@/api/types'
import { minCache } from '@/utils/min-cache'

/**
 * Returns the code that marks the member's shared links, with the texts and pictures for sharing. `type` is one of
 * `ShareBizType`, and decides what `bizValue` contains, such as the id of a product. The code is also kept in the
 * cache, so that the app recognises the member's own links.
 */
export async function useShareInit({ bizValue, type }: { bizValue: Id; type: number }): Promise<ShareData> {
  const { data } = await shareCreate({ type, bizValue })
  const codes = new Set([String(data.shareCode), ...(minCache.get('ownShareCodes') ?? [])])
  minCache.set('ownShareCodes', [...codes].slice(0, 100))
  return data
}
