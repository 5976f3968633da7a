import { shareParam } from '@/api/common'
import { useRecord } from '@/hooks'
import { noteFailure } from '@/utils/failures'
import { recordIn } from '@/utils/request/json-text'

/**
 * What a friend has shared; the page does without it when the link no longer tells of one. `end` is where a refusal goes: who
 * is still to receive it wants to hear of that.
 */
export const useSharedFace = <Face extends object>(shareCode: string, end = noteFailure) =>
  useRecord<Face>(
    async () => {
      const { data } = await shareParam({ shareCode }).catch((error) => {
        end('shared coupon', error)
        throw error
      })
      return { data: recordIn<Face>(data.bizValue) }
    },
    { ask: 'once' },
  )
