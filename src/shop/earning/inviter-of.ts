import { shareParam } from '@/api/common'
import { noteFailure } from '@/utils/failures'

/** The number of the maker whose share code brought the shopper here. Without it the page goes on uninvited. */
export async function inviterOf(shareCode: string): Promise<string | undefined> {
  try {
    const { data } = await shareParam({ shareCode })
    return JSON.parse(data.bizValue).makerNum
  } catch (error) {
    noteFailure('inviter', error)
  }
}
