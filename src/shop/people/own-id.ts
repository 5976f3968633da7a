import type { Id } from '@/api/types'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'

/** Of who is logged in, also where the app has yet to be told since it started. Rejects when it can't be told now. */
export async function ownId(): Promise<Id> {
  const login = useLoginStore()
  const id = login.userInfo.id || minCache.get('memberId') || (await login.getUserInfo())?.id
  if (!id) throw new Error('the member is unknown')
  return id
}

/** Whether it names who is logged in, whose own record may be refused or still on its way. */
export const isOwnId = (id?: Id | null): boolean =>
  !!id && sameId(id, useLoginStore().userInfo.id || minCache.get('memberId'))
