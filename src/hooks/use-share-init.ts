import { shareCreate, type ShareData } from '@/api/share'
import type { Id } from '@/api/types'
import { minCache } from '@/utils/min-cache'

/** Makes the share code of a thing, with the texts and pictures that go with it. */
export async function useShareInit({ bizValue, type }: { bizValue: Id; type: number }): Promise<ShareData> {
  const { data } = await shareCreate({ type, bizValue })
  const codes = new Set([String(data.shareCode), ...(minCache.get('ownShareCodes') ?? [])])
  minCache.set('ownShareCodes', [...codes].slice(0, 100))
  return data
}
