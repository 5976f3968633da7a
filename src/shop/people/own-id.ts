import type { Id } from '@/api/types'
import { useLoginStore } from '@/store/modules/login'

/** Of who is logged in; the app may not have been told yet. Rejects when it can't be told now. */
export async function ownId(): Promise<Id> {
  const login = useLoginStore()
  const id = login.userInfo.id || (await login.getUserInfo())?.id
  if (!id) throw new Error('the member is unknown')
  return id
}
