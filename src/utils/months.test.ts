import { expect, test } from 'vitest'
import { groupByMonth, latestMonths, monthName, monthSpan } from './months'

test('the latest months continue into the year before, and each ends on its last day', () => {
  // In the shop's time zone, it is already February.
  expect(latestMonths(3, Date.parse('2024-01-31T20:00:00Z'))).toEqual(['2024-02', '2024-01', '2023-12'])
  expect(monthName('2024-02')).toBe('2024年02月')
  expect(monthSpan('2024-02')).toEqual(['2024-02-01 00:00:00', '2024-02-29 23:59:59'])
  expect(monthSpan('2023-12')[1]).toBe('2023-12-31 23:59:59')
  expect(monthSpan('')).toEqual(['', ''])
})

const rowsOf = (...days: string[]) => days.map((day) => ({ createTime: `${day} 08:00:00` }))

test('rows are grouped by month and keep their order', () => {
  const rows = rowsOf('2024-03-09', '2024-03-01', '2024-02-20')
  expect(groupByMonth(rows)).toEqual([
    { month: '2024-03', rows: rows.slice(0, 2) },
    { month: '2024-02', rows: rows.slice(2) },
  ])
})

test('with `isSorted`, the latest month comes first, whatever the order of the rows', () => {
  const rows = rowsOf('2024-02-20', '2024-03-09', '2024-03-01')
  expect(groupByMonth(rows, { isSorted: true })).toEqual([
    { month: '2024-03', rows: rows.slice(1) },
    { month: '2024-02', rows: rows.slice(0, 1) },
  ])
})

test.each([
  { days: [], isWhole: false, months: [] },
  // Later pages may still contain rows of December, so this month is missing.
  { days: ['2024-03-09', '2024-01-20'], isWhole: false, months: ['2024-03 1', '2024-02 0', '2024-01 1'] },
  { days: ['2024-03-09'], isWhole: true, months: ['2024-03 1', '2024-02 0', '2024-01 0', '2023-12 0'] },
  // The latest row doesn't come first here, so later pages may still contain rows of March or December. Therefore,
  // these months aren't shown yet.
  { days: ['2024-01-20', '2024-02-09'], isWhole: false, months: ['2024-02 1', '2024-01 1'] },
  { days: ['2024-01-20', '2024-01-21'], isWhole: false, months: ['2024-01 2'] },
  { days: ['2023-12-20', '2024-02-09'], isWhole: false, months: ['2024-02 1', '2024-01 0', '2023-12 1'] },
  { days: ['2023-01-09'], isWhole: false, months: ['2024-03 0', '2024-02 0', '2024-01 0', '2023-12 0'] },
])(
  'a month without rows is shown only if no later page can contain rows of it: $months',
  ({ days, isWhole, months }) => {
    const shown = ['2024-03', '2024-02', '2024-01', '2023-12']
    const groups = groupByMonth(rowsOf(...days), { shown, isWhole })
    expect(groups.map(({ month, rows }) => `${month} ${rows.length}`)).toEqual(months)
  },
)
