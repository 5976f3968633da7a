/*
 * Checks `listMonths` with the clock held still, first the span of months and then the cells of a
 * single month. The fixed time decides the result where a bound is missing.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { listMonths } from './calendar-months'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2025-12-20T17:00:00Z') })) // already the 21st in the shop's time zone
afterEach(() => void vi.useRealTimers())

const monthTitles = (span: Parameters<typeof listMonths>[0]) =>
  listMonths(span).map(({ year, month }) => `${year}-${month}`)

// Months are counted from year 0, so December 2025 is 24311. Five less is July, 24306, and five
// more is May 2026, 24316. With the bounds reversed the length would be -2, which becomes 0.
test.each([
  { why: 'a page looks back', span: { isSheet: false }, first: '2025-07', last: '2025-12', count: 6 },
  { why: 'a sheet looks ahead', span: { isSheet: true }, first: '2025-12', last: '2026-05', count: 6 },
  {
    why: 'the month of the last day belongs to it',
    span: { isSheet: true, minDate: '2025-10-01', maxDate: '2025-12-31' },
    first: '2025-10',
    last: '2025-12',
    count: 3,
  },
  {
    why: 'bounds the wrong way round',
    span: { isSheet: true, minDate: '2026-03-01', maxDate: '2025-12-31' },
    count: 0,
  },
])('the calendar has the right months: $why', ({ span, first, last, count }) => {
  const months = monthTitles(span)
  // An empty list has undefined at both ends, which matches the row without `first` and `last`.
  expect([months[0], months.at(-1), months.length]).toEqual([first, last, count])
})

test('a month is filled up with neighbouring days in a page, and with blanks in a sheet', () => {
  const span = { minDate: '2024-02-10 18:00:00', maxDate: '2024-02-20' }
  const [page] = listMonths({ ...span, isSheet: false })
  const [sheet] = listMonths({ ...span, isSheet: true })
  expect(page.cells.length).toBe(42)
  // 1 February 2024 is a Thursday, so four cells come before it.
  expect(page.cells.slice(0, 5).map(({ number }) => number)).toEqual([28, 29, 30, 31, 1])
  expect(sheet.cells.slice(0, 5).map(({ number }) => number)).toEqual(['', '', '', '', 1])
  expect(sheet.cells.at(-1)!.day).toBe('2024-02-29')
  const enabledDays = sheet.cells.filter(({ disabled }) => !disabled).map(({ number }) => number)
  // The 10th is enabled although `minDate` is at 18:00, since only the day of a bound counts.
  expect([enabledDays[0], enabledDays.at(-1)]).toEqual([10, 20])
})
