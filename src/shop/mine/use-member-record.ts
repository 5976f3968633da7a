import { watch } from 'vue'
import type { Id } from '@/api/types'
import { useRecord, type ShownRecord } from '@/hooks'
import { useLoginStore } from '@/store/modules/login'

/** What a card of "我的" knows of the member; nothing until it is told. What was known stays when a question fails. */
export function useMemberRecord<Row extends object>(ask: (userId: Id) => Promise<{ data: Row }>): ShownRecord<Row> {
  const login = useLoginStore()
  const record = useRecord<Row>(
    async () => {
      const { id } = login.userInfo
      return id ? ask(id) : undefined
    },
    { ask: 'later' },
  )
  watch(
    () => login.userInfo, // every refresh of the tab replaces it
    ({ id }, before) => {
      if (id !== before?.id) record.data = undefined
      void record.reload()
    },
    { immediate: true },
  )
  return record
}
