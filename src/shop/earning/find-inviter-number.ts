import { shareParam } from '@/api/common'
import type { Query } from '@/kit/pages'
import { logUnlessRefused } from '@/utils/failures'
import { isRetryable } from '@/utils/background-retries'
import { parseRecord } from '@/utils/request/json-text'

/**
 * Returns the number of the maker whose link or printed code has led the shopper here, if any. Rejects if the response
 * gets lost, since there may be such a maker all the same.
 */
export async function findInviterNumber({ makerNum, scene }: Query): Promise<string | undefined> {
  if (makerNum && makerNum !== '0') return makerNum // other clients write 0 if no maker has shared the link
  if (!scene) return
  try {
    const { data } = await shareParam({ shareCode: scene })
    return parseRecord<{ makerNum?: string }>(data.bizValue)?.makerNum
  } catch (error) {
    if (isRetryable(error)) throw error
    logUnlessRefused('inviter', error)
  }
}
