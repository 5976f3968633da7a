import { shareParam } from '@/api/common'
import { useRecord } from '@/hooks'
import { recordIn } from '@/utils/request/json-text'

/** What a friend has shared; the page does without it when the link no longer tells of one. */
export const useSharedFace = <Face extends object>(shareCode: string) =>
  useRecord<Face>(
    async () => {
      const { data } = await shareParam({ shareCode })
      return { data: recordIn<Face>(data.bizValue) }
    },
    { ask: 'once' },
  )
