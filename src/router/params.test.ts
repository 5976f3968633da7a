/*
 * Checks at the type level which params a destination demands. `expectTypeOf` does nothing at run
 * time, so only a type check can make these expectations fail.
 */
import { expectTypeOf, test } from 'vitest'
import type { Destination } from '@/kit/pages'

type CardPageTarget = Destination<'MyBankCardDetail'>

test('the types refuse to open a page without the params that it needs', () => {
  expectTypeOf<{ name: 'MyBankCardDetail'; params: { id: number } }>().toExtend<CardPageTarget>()
  expectTypeOf<{ name: 'MyBankCardDetail' }>().not.toExtend<CardPageTarget>()
  expectTypeOf<'MyBankCardDetail'>().not.toExtend<CardPageTarget>()
  expectTypeOf<'MyOrderList'>().toExtend<Destination<'MyOrderList'>>()
})
