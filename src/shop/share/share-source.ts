import * as configApi from '@/api/config'
import type { ShareData } from '@/api/share'
import type { Id } from '@/api/types'
import { useShareInit } from '@/hooks'
import { once } from '@/utils/once'
import { recordIn } from '@/utils/request/json-text'
import { posterCode } from './poster-code'

/** What is needed to share a thing, each part asked for when it is first needed, unless its page knows it. */
export function openShare(type: number, bizValue: Id, known?: () => ShareData) {
  const getShare = once(async () => known?.() ?? useShareInit({ bizValue, type }))
  /** The code on a poster. */
  const getCode = once(async () => {
    const { shareCode } = await getShare()
    return posterCode({ bizType: type, bizValue, shareCode })
  })
  /** The channels that the retailer offers in the app. */
  const getChannelNames = once(async (): Promise<string[]> => {
    const { data } = await configApi.page({ pool: 'social', key: 'share_terminal_config' })
    return recordIn<{ APP?: string[] }>(data)?.APP ?? []
  })
  return {
    getShare,
    getCode,
    getChannelNames,
    /** Fetches the poster's code ahead, where posters are offered. */
    async prepare() {
      try {
        if ((await getChannelNames()).includes('POSTER')) await getCode()
      } catch {
        // it is asked for again when it is needed
      }
    },
  }
}
export type ShareSource = ReturnType<typeof openShare>
