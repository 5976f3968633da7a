import * as configApi from '@/api/config'
import type { ShareData } from '@/api/share'
import type { Id } from '@/api/types'
import { useShareInit } from '@/hooks'
import { loadOnce } from '@/utils/load-once'
import { parseRecord } from '@/utils/request/json-text'
import { loadPosterCode } from './poster-code'

/**
 * Returns functions that load the data for sharing something. Each of them sends its request only once, unless it
 * fails.
 */
export function createShareSource(type: number, bizValue: Id, getKnownShare?: () => ShareData) {
  const getShare = loadOnce(async () => getKnownShare?.() ?? useShareInit({ bizValue, type }))
  /** Returns the code for a poster, as the url of its picture. */
  const getCode = loadOnce(async () => {
    const { shareCode } = await getShare()
    return loadPosterCode({ bizType: type, bizValue, shareCode })
  })
  /** Returns the names of the channels that the retailer offers in this app. */
  const getChannelNames = loadOnce(async (): Promise<string[]> => {
    const { data } = await configApi.page({ pool: 'social', key: 'share_terminal_config' })
    return parseRecord<{ APP?: string[] }>(data)?.APP ?? []
  })
  return {
    getShare,
    getCode,
    getChannelNames,
    /** Loads the poster's code in advance, if the retailer offers posters. */
    async preloadCode() {
      try {
        if ((await getChannelNames()).includes('POSTER')) await getCode()
      } catch {
        // Ignores the error, since the request is sent again when the code is needed.
      }
    },
  }
}
export type ShareSource = ReturnType<typeof createShareSource>
