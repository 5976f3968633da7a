import * as configApi from '@/api/config'
import type { ShareData } from '@/api/share'
import type { Id } from '@/api/types'
import { useShareInit } from '@/hooks'
import { posterCode } from './poster-code'

/** Asks once, and again after a failure. */
function once<T>(ask: () => Promise<T>): () => Promise<T> {
  let answer: Promise<T> | undefined
  return () =>
    (answer ??= ask().catch((error) => {
      answer = undefined
      throw error
    }))
}

/** What is needed to share a thing, each part asked for when it is first needed, unless its page knows it. */
export function openShare(type: number, bizValue: Id, known?: () => ShareData) {
  const getShare = once(async () => known?.() ?? useShareInit({ bizValue, type }))
  return {
    getShare,
    /** The code on a poster. */
    getCode: once(async () => {
      const { shareCode } = await getShare()
      return posterCode({ bizType: type, bizValue, shareCode })
    }),
    /** The channels that the retailer offers in the app. */
    getChannelNames: once(async (): Promise<string[]> => {
      const { data } = await configApi.page({ pool: 'social', key: 'share_terminal_config' })
      return JSON.parse(data).APP
    }),
  }
}
export type ShareSource = ReturnType<typeof openShare>
