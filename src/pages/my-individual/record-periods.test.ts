/*
 * Checks where the four filter periods start and end, above all when the same day is missing in an
 * earlier month: three months before 2024-05-31 is 2024-02-29.
 */
import { expect, test } from 'vitest'
import { recordPeriodOptions } from './record-periods'

test.each([
  ['2026-05-15', ['2026-04-15', '2026-02-15', '2025-11-15', '2025-05-15']],
  ['2026-01-31', ['2025-12-31', '2025-10-31', '2025-07-31', '2025-01-31']],
  ['2024-05-31', ['2024-04-30', '2024-02-29', '2023-11-30', '2023-05-31']],
])('the filter periods that end on %s start on dates that exist', (today, starts) => {
  const periods = recordPeriodOptions(Date.parse(`${today}T23:30:00+08:00`))
  expect(periods.map(({ createTimeStart }) => createTimeStart)).toEqual(starts.map((day) => `${day} 00:00:00`))
  // The Set merges equal values, so this passes only if all the periods end at the same second.
  expect(new Set(periods.map(({ createTimeEnd }) => createTimeEnd))).toEqual(new Set([`${today} 23:59:59`]))
})
