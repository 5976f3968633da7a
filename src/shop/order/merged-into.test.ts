/*
 * Checks that zero, as a number or text, and empty values mean that an order wasn't merged into
 * another.
 */
import { expect, test } from 'vitest'
import { mergedInto } from './merged-into'

test.each([
  ['M1', 'M1'],
  ['0', undefined],
  [0, undefined],
  ['', undefined],
  [undefined, undefined],
])('the order %j is paid with %j', (parentOrderCode, merged) => {
  expect(mergedInto({ parentOrderCode })).toBe(merged)
})
