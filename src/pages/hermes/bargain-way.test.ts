/*
 * Calls `bargainWay` with a status alone, so both results come from its fallbacks.
 */
import { expect, test } from 'vitest'
import { bargainStatuses } from '@/api/codes/promotion'
import { bargainWay } from './bargain-way'

test.each([
  ['runs', bargainStatuses.running, { cut: 0, rest: NaN }],
  ['has failed', bargainStatuses.failed, { cut: 0, rest: NaN }],
  ['has reached the lowest price', bargainStatuses.succeeded, { cut: NaN, rest: 0 }],
])('what may be missing of a bargain that %s is none, and the rest unknown', (_, status, way) => {
  // `toEqual` accepts NaN for NaN, which `===` wouldn't.
  expect(bargainWay({ status })).toEqual(way)
})
