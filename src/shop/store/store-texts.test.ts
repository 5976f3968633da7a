import { expect, test } from 'vitest'
import { getNum, formatRating } from './store-texts'

test.each([
  [getNum, 9999, 9999],
  [getNum, 12_000, '1.20万'],
  [getNum, '1.2万', '1.2万'],
  [formatRating, 4.86, '4.9'],
  [formatRating, undefined, '4.5'],
  [formatRating, '4.8分', '4.8分'],
])('%o writes %j as %j', (format, value, text) => expect(format(value)).toBe(text))
