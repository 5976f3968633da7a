import { shallowRef } from 'vue'
import { onShow } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { logUnlessRefused } from '@/utils/failures'

/**
 * Returns the group purchases or bargains in which the member is taking part now. The list is `undefined` until it is
 * loaded, and empty for guests, so that they aren't asked to log in.
 */
export function useOwnPromotions<Row>(loadRows: () => Promise<{ data: Row[] }>) {
  const login = useLoginStore()
  const rows = shallowRef<Row[]>()
  onShow(async () => {
    if (!login.isLoggedIn) return (rows.value = [])
    try {
      rows.value = (await loadRows()).data ?? []
    } catch (error) {
      rows.value ??= []
      logUnlessRefused('own promotions', error)
    }
  })
  return rows
}
