import { shareParam } from '@/api/common'
import type { Query } from '@/kit/pages'
import { noteFailure } from '@/utils/failures'
import { isLost } from '@/utils/insist'
import { recordIn } from '@/utils/request/json-text'

/**
 * The number of the maker whose link or printed share code brought the shopper here: none, if that names nobody. Rejects
 * when the question got lost, since the inviter must not be forgotten for that.
 */
export async function inviterOf({ makerNum, scene }: Query): Promise<string | undefined> {
  if (makerNum && makerNum !== '0') return makerNum // other clients write 0 for nobody
  if (!scene) return
  try {
    const { data } = await shareParam({ shareCode: scene })
    return recordIn<{ makerNum?: string }>(data.bizValue)?.makerNum
  } catch (error) {
    if (isLost(error)) throw error
    noteFailure('inviter', error)
  }
}
