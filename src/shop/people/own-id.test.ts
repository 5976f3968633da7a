import { expect, test } from 'vitest'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import { isOwnId } from './own-id'

test('who is logged in is known though their record is refused; a guest is nobody, not even the unnamed', () => {
  const login = useLoginStore()
  login.setUt('a login')
  minCache.set('memberId', 7)
  expect([7, '7', 8, undefined].map(isOwnId)).toEqual([true, true, false, false])
  login.setUt('')
  expect([7, undefined].map(isOwnId)).toEqual([false, false])
})
