import { shareParam } from '@/api/common'
import { noteFailure } from '@/utils/failures'
import { isLost } from '@/utils/insist'
import { recordIn } from '@/utils/request/json-text'

/**
 * The number of the maker whose share code brought the shopper here: none, if the code names nobody. Rejects when the
 * question got lost, since the inviter must not be forgotten for that.
 */
export async function inviterOf(shareCode: string): Promise<string | undefined> {
  try {
    const { data } = await shareParam({ shareCode })
    return recordIn<{ makerNum?: string }>(data.bizValue)?.makerNum
  } catch (error) {
    if (isLost(error)) throw error
    noteFailure('inviter', error)
  }
}
