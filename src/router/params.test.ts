import { expectTypeOf, test } from 'vitest'
import type { Destination } from '@/kit/pages'

type Ways = Destination<'MyBankCardDetail'>

test('a page that needs params isn’t opened without them', () => {
  expectTypeOf<{ name: 'MyBankCardDetail'; params: { id: number } }>().toExtend<Ways>()
  expectTypeOf<{ name: 'MyBankCardDetail' }>().not.toExtend<Ways>()
  expectTypeOf<'MyBankCardDetail'>().not.toExtend<Ways>()
  expectTypeOf<'MyOrderList'>().toExtend<Destination<'MyOrderList'>>()
})
