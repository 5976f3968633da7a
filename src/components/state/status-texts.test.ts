/*
 * Checks the texts of progress bars and badges at the limits where they change, with values given
 * as numbers or as text.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import mBadge from './mBadge.vue'
import mProgress from './mProgress.vue'

// With `seckill`, 95 reads as nearly sold out and 100 as nothing, while an ordinary bar keeps its
// percentage.
test.each([
  [{ percentage: 50, seckill: true }, '50 %'],
  [{ percentage: 95, seckill: true }, '即将售罄'],
  [{ percentage: '100', seckill: true }, ''],
  [{ percentage: 100 }, '100 %'],
  [{ percentage: 100, showText: false }, ''],
])('a progress of %o reads "%s"', (props, text) => {
  expect(mount(mProgress, { props }).text()).toBe(text)
})

test('a bar never grows out of its track', () => {
  expect(
    mount(mProgress, { props: { percentage: 130 } })
      .get('.progress__bar')
      .attributes('style'),
  ).toContain('width: 100%')
})

// The "+" needs a value above `max`, so 99 of 99 stays as it is.
test.each([
  [{ value: 100, max: 99 }, '99+'],
  [{ value: '99', max: 99 }, '99'],
  [{ value: 0 }, '0'],
  [{ value: 5, show: false }, ''],
])('a badge of %o reads "%s"', (props, text) => {
  expect(mount(mBadge, { props }).text()).toBe(text)
})
