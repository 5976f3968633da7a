/*
 * Checks which number remains of a text with stray signs, letters and separators.
 */
import { expect, test } from 'vitest'
import { formatNumber } from './format-number'

test.each([
  ['12.3.4', '12.34'],
  ['a1b2', '12'],
  ['1-2', '1'],
  ['-1-2', '-12'],
  ['--5', '-5'],
  ['1.-2', '1.'],
  ['5-6.7', '5'],
  ['40,5', '40.5'],
  ['1,234.50', '1234.50'],
  ['1.234.5', '1234.5'], // the shopper typed "1,234.5", but its comma had become a point
  ['1,234,567', '1234567'],
])('turns %s into a valid decimal', (typed, number) => expect(formatNumber(typed)).toBe(number))

// The point goes but its decimals stay, so "-1.5" becomes "-15" and not "-1".
test('removes the point if only whole numbers are allowed', () => expect(formatNumber('-1.5', false)).toBe('-15'))
