import { shareCreate, type ShareData } from '@/api/share'
import type { Id } from '@/api/types'
import { guidActivityPlatform } from '@/utils/platform'

/** Makes the share code of a thing, with the texts and pictures that go with it. */
export async function useShareInit({ bizValue, type }: { bizValue: Id; type: number }): Promise<ShareData> {
  const { data } = await shareCreate({ type, platformId: guidActivityPlatform, bizValue })
  return data
}
