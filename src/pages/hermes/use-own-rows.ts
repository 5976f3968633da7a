import { shallowRef } from 'vue'
import { onShow } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { noteFailure } from '@/utils/failures'

/** What the member has running, anew at each show; nothing until it is known. A guest isn't asked to log in for it. */
export function useOwnRows<Row>(load: () => Promise<{ data: Row[] }>) {
  const login = useLoginStore()
  const rows = shallowRef<Row[]>()
  onShow(async () => {
    if (!login.isLoggedIn) return (rows.value = [])
    try {
      rows.value = (await load()).data ?? []
    } catch (error) {
      rows.value ??= []
      noteFailure('own promotions', error)
    }
  })
  return rows
}
