import { watch } from 'vue'
import type { Id } from '@/api/types'
import { useRecord, type ShownRecord } from '@/hooks'
import { onPullDownRefresh } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'

/**
 * Loads data about the logged-in member for a card on the tab "我的". The data are undefined until the first response. If
 * a later request fails, the old data stay.
 */
export function useMemberRecord<Row extends object>(load: (userId: Id) => Promise<{ data: Row }>): ShownRecord<Row> {
  const login = useLoginStore()
  const record = useRecord<Row>(
    async () => {
      const { id } = login.userInfo
      return id ? load(id) : undefined
    },
    { isOptional: true }, // data that a tap has loaded stay without a message if a later request is refused
  )
  onPullDownRefresh(record.reload)
  watch(
    () => login.userInfo.id,
    () => {
      record.data = undefined
      void record.reload()
    },
  )
  return record
}
