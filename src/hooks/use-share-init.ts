import { shareCreate, type ShareData } from '@/api/share'
import type { Id } from '@/api/types'

/** Makes the share code of a thing, with the texts and pictures that go with it. */
export async function useShareInit({ bizValue, type }: { bizValue: Id; type: number }): Promise<ShareData> {
  const { data } = await shareCreate({ type, bizValue })
  return data
}
