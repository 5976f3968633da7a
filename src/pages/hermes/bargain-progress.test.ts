/*
 * Checks which fallbacks `bargainProgressOf` uses for each status when the server sends neither
 * amount.
 */
import { expect, test } from 'vitest'
import { bargainStatuses } from '@/api/codes/promotion'
import { bargainProgressOf } from './bargain-progress'

test.each([
  ['runs', bargainStatuses.running, { cut: 0, rest: NaN }],
  ['has failed', bargainStatuses.failed, { cut: 0, rest: NaN }],
  ['has reached the lowest price', bargainStatuses.succeeded, { cut: NaN, rest: 0 }],
])('missing amounts of a bargain that %s are shown as 0 or unknown, as its status requires', (_, status, progress) => {
  // `toEqual` treats NaN as equal to NaN, so an unknown amount can be compared.
  expect(bargainProgressOf({ status })).toEqual(progress)
})
