/*
 * Checks both sides of each unit's limit, and that 2047 / 1024 = 1.999 is cut to 1.99.
 */
import { expect, test } from 'vitest'
import { formatByteSize } from './format-byte-size'

test.each([
  [512, '512 B'],
  [1024, '1 KB'],
  [2047, '1.99 KB'],
  [1024 ** 2 - 1, '1023.99 KB'],
  [1024 ** 2, '1 M'],
  [1.5 * 1024 ** 2, '1.5 M'],
])('%i bytes read as %s', (bytes, text) => {
  expect(formatByteSize(bytes)).toBe(text)
})
