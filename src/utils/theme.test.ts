import { expect, test } from 'vitest'
import { settings } from './settings'
import { addUnit, cssVar, styleText, themeColor } from './theme'

test('the token table is complete', () => {
  expect(Object.keys(settings.css)).toHaveLength(104)
})

test.each([
  ['var(--primary-c)', '#FF0000'],
  ['var(--nope)', undefined],
  ['var(--primary-c) 0%', 'var(--primary-c) 0%'],
  [24, 24],
])('cssVar of %s is %s', (value, result) => {
  expect(cssVar<unknown>(value)).toBe(result)
})

test.each([
  ['#FFF', 'var(--cf)'],
  ['#FF774D', '#FF774D'],
  ['$--font-primary-c', 'var(--c26)'],
  ['$--btn-info-bgc', 'linear-gradient(90deg, #FEA500 0%, #FFBC00 100%)'],
])('themeColor of %s is %s', (colour, result) => {
  expect(themeColor(colour)).toBe(result)
})

test.each([
  [24, 'calc(24 * var(--rpx))'],
  ['-8.5', 'calc(-8.5 * var(--rpx))'],
  ['0 24rpx', '0 calc(24 * var(--rpx))'],
  ['24px', '24px'],
  ['auto', 'auto'],
])('addUnit of %s is %s', (value, result) => {
  expect(addUnit(value)).toBe(result)
})

test('a setting of the retailer can not bring a second property into a style', () => {
  expect(styleText({ color: 'red;position:fixed', width: '10px', height: false })).toBe('width:10px')
})
