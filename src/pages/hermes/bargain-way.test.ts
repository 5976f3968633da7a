import { expect, test } from 'vitest'
import { bargainWay } from './bargain-way'

test.each([
  ['runs', 1, { cut: 0, rest: NaN }],
  ['has failed', 2, { cut: 0, rest: NaN }],
  ['has reached the lowest price', 3, { cut: NaN, rest: 0 }],
])('what may be missing of a bargain that %s is none, and the rest unknown', (_, status, way) => {
  expect(bargainWay({ status })).toEqual(way)
})
