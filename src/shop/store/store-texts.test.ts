/*
 * Checks both formatters with one table. `toBe` is strict, so 9999 must come back as a number,
 * while text that isn't numeric passes through unchanged.
 */
import { expect, test } from 'vitest'
import { getNum, formatRating } from './store-texts'

test.each([
  { format: getNum, value: 9999, text: 9999 },
  { format: getNum, value: 12_000, text: '1.20万' },
  { format: getNum, value: '1.2万', text: '1.2万' },
  { format: formatRating, value: 4.86, text: '4.9' },
  { format: formatRating, value: undefined, text: '4.5' },
  { format: formatRating, value: '4.8分', text: '4.8分' },
])('$format.name writes $value as $text', ({ format, value, text }) => expect(format(value)).toBe(text))
