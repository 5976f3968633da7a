import type { Id } from '@/api/types'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'

/**
 * Returns the id of the logged-in member, and requests it if the app doesn't know it yet. Rejects if the id can't be
 * loaded.
 */
export async function loadOwnId(): Promise<Id> {
  const login = useLoginStore()
  const id = login.userInfo.id || minCache.get('memberId') || (await login.getUserInfo())?.id
  if (!id) throw new Error('the member is unknown')
  return id
}

/**
 * Whether `id` belongs to the logged-in member. Also works while the member's record is loading, or if the server
 * refuses it.
 */
export const isOwnId = (id?: Id | null): boolean =>
  !!id && sameId(id, useLoginStore().userInfo.id || minCache.get('memberId'))
