/*
 * Checks the arithmetic behind the date wheels on plain lists of six parts, from year to second,
 * without mounting a picker. Months count from 0, so 11 is December.
 */
import { expect, test } from 'vitest'
import { clampDateParts, correctDateParts, listColumns, toDateParts } from './date-columns'

const min = [2020, 0, 1, 0, 0, 0]
const max = [2030, 11, 31, 23, 59, 59]

test.each([
  { why: '29 February in a year without one', turned: [2025, 1, 29, 0, 0, 0], day: 28 },
  { why: '29 February in a leap year', turned: [2028, 1, 29, 0, 0, 0], day: 29 },
  { why: '31 March, then April', turned: [2025, 3, 31, 0, 0, 0], day: 30 },
  { why: 'a month that the last day cuts', turned: [2027, 2, 31, 0, 0, 0], max: [2027, 2, 15, 23, 59, 59], day: 15 },
])('the chosen day is limited to its month and the last day: $why', ({ turned, day, max: last = max }) => {
  // The last day's own day, 15, applies because year and month equal those of the bound. In the
  // other rows the length of the month decides.
  expect(correctDateParts(turned, min, last)[2]).toBe(day)
})

test('hours and minutes are bounded only on the first day and in its first hour', () => {
  const now = [2026, 4, 10, 10, 30, 0]
  const firstLabels = (moment: number[]) => listColumns([3, 4], moment, now, max).map(({ values }) => values[0].label)
  expect(firstLabels(now)).toEqual(['10时', '30分'])
  // At 11 on the first day the hours still start at 10, since their range depends on the date
  // alone. The minutes start at 0, as this isn't the first hour.
  expect(firstLabels([2026, 4, 10, 11, 0, 0])).toEqual(['10时', '0分'])
  expect(firstLabels([2026, 4, 11, 10, 0, 0])).toEqual(['0时', '0分'])
})

test('clampDateParts turns a time beyond a bound into the bound, whatever its month and day', () => {
  // Limiting each part by itself would give 31 December 2020, since 11 and 31 are within their own
  // ranges.
  expect(clampDateParts([2019, 11, 31, 0, 0, 0], min, max)).toEqual(min)
  expect(clampDateParts([2031, 0, 1, 0, 0, 0], min, max)).toEqual(max)
})

test('a server time is read in the shop’s time zone, and a time of day as today’s', () => {
  expect(toDateParts('2026-05-10 08:05:09')).toEqual([2026, 4, 10, 8, 5, 9])
  expect(toDateParts('09:05:00')).toEqual([...toDateParts(null).slice(0, 3), 9, 5, 0])
})
