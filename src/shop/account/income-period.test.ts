/*
 * Checks the periods behind the income filters, passing fixed times so that the results don't
 * depend on today's date.
 */
import { expect, test } from 'vitest'
import { daysOfTab, daysOfMonth, withTimesOfDay } from './income-period'

const noonOf = (day: string) => Date.parse(`${day}T12:00:00+08:00`)

// For Sunday, 2024-06-02, getUTCDay is 0, so (0 + 6) % 7 goes back six days to 27 May.
test.each([
  ['a Sunday ends its week', '2024-06-02', ['2024-05-27', '2024-06-02']],
  ['a Monday begins it', '2024-06-03', ['2024-06-03', '2024-06-09']],
  ['the first days of a year belong to a week of the last', '2025-01-01', ['2024-12-30', '2025-01-05']],
])('the filter for this week runs from Monday to Sunday: %s', (_, today, week) =>
  expect(daysOfTab(1, noonOf(today))).toEqual(week),
)

test('the filters for today and this month use the date in Beijing', () => {
  // This is already 00:30 on 1 June in Beijing, eight hours ahead of UTC.
  const justAfterMidnight = Date.parse('2024-05-31T16:30:00Z')
  expect(daysOfTab(0, justAfterMidnight)).toEqual(['2024-06-01', '2024-06-01'])
  expect(daysOfTab(2, noonOf('2024-06-18'))).toEqual(['2024-06-01', '2024-06-18'])
})

test('the filter for a month always ends on the 31st, and no month means no time limit', () => {
  expect(withTimesOfDay(daysOfMonth('2024-02'))).toEqual(['2024-02-01 00:00:00', '2024-02-31 23:59:59'])
  expect(withTimesOfDay(daysOfMonth(''))).toEqual(['', ''])
})
