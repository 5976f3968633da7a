/*
 * Checks how `useCouponType` splits a value into large and small digits, and what it returns
 * without one.
 */
import { expect, test } from 'vitest'
import { useCouponType } from './use-coupon-type'

test.each([
  [3502, 8.5, { type: 1, pre: '8', after: '.5折' }],
  [4602, '8', { type: 1, pre: '8', after: '折' }],
  [3503, '1~5.5', { type: 2, pre: '5', after: '.5' }],
  [4703, 20, { type: 2, pre: '20', after: '' }],
  [3501, 12.5, { type: 0, pre: 12.5, after: '' }],
])('a coupon of type %i worth %s is split into large and small digits', (subType, value, parts) => {
  expect(useCouponType(subType, value)).toEqual(parts)
})

test('only the type of a coupon is returned if it has no value', () => {
  // A fixed amount gives `false` here, not 0.
  expect([3502, 3503, 3501].map((subType) => useCouponType(subType))).toEqual([1, 2, false])
})
