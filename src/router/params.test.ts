import { expectTypeOf, test } from 'vitest'
import type { Destination } from '@/kit/pages'

type Ways = Destination<'MyBankCardDetail'>

test('the types refuse to open a page without the params that it needs', () => {
  expectTypeOf<{ name: 'MyBankCardDetail'; params: { id: number } }>().toExtend<Ways>()
  expectTypeOf<{ name: 'MyBankCardDetail' }>().not.toExtend<Ways>()
  expectTypeOf<'MyBankCardDetail'>().not.toExtend<Ways>()
  expectTypeOf<'MyOrderList'>().toExtend<Destination<'MyOrderList'>>()
})
