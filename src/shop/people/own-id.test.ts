/*
 * Checks which ids count as the member's own when only the saved id is available.
 */
import { expect, test } from 'vitest'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import { isOwnId } from './own-id'

test('members are recognised by their saved id even if their record hasn’t loaded, but guests never are', () => {
  const login = useLoginStore()
  login.setUt('a login')
  minCache.set('memberId', 7)
  // The server's ids may be numbers or text, so 7 and "7" must both match.
  expect([7, '7', 8, undefined].map(isOwnId)).toEqual([true, true, false, false])
  login.setUt('')
  expect([7, undefined].map(isOwnId)).toEqual([false, false])
})
