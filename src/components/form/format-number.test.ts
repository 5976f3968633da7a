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
])('leaves a decimal of %s', (typed, number) => expect(formatNumber(typed)).toBe(number))

test('takes no point in a whole number', () => expect(formatNumber('-1.5', false)).toBe('-15'))
