import { groupBy } from './group-by'
import { serverNow } from './server-clock'
import { formatTime, parseServerTime, twoDigits } from './server-time'

/** Returns the month of a time, such as "2024-05", in the shop's time zone. */
const monthOf = (time: string | number) => formatTime(time, 'YYYY-MM')
export const monthName = (month: string) => formatTime(month, 'YYYY年MM月')

/** Returns the current month and the months before it, `count` in all. */
export function latestMonths(count: number, now = serverNow()) {
  const [year, month] = monthOf(now).split('-').map(Number)
  return Array.from({ length: count }, (_, back) => {
    const monthIndex = year * 12 + month - 1 - back
    return `${Math.floor(monthIndex / 12)}-${twoDigits((monthIndex % 12) + 1)}`
  })
}

/** Returns the options of a filter by month. The first option has the value "", and stands for all months. */
export const monthOptions = (all: string, count = 24) => [
  { text: all, value: '' },
  ...latestMonths(count).map((month) => ({ text: monthName(month), value: month })),
]

/** Returns the first and the last second of a month. Both are empty if there is no month, which means any time. */
export function monthSpan(month: string): [from: string, to: string] {
  if (!month) return ['', '']
  const [year, number] = month.split('-').map(Number)
  const lastDay = new Date(Date.UTC(year, number, 0)).getUTCDate()
  return [`${month}-01 00:00:00`, `${month}-${twoDigits(lastDay)} 23:59:59`]
}

/**
 * Groups the rows of a list by month, in the order of the rows or, with `isSorted`, the latest first. With `shown`,
 * returns these months, even those without rows. Unless `isWhole` is set, a month without rows is left out as long as
 * later pages of the list may contain some.
 */
export function groupByMonth<Row extends { createTime: string | number }>(
  rows: readonly Row[],
  { shown, isWhole, isSorted }: { shown?: readonly string[]; isWhole?: boolean; isSorted?: boolean } = {},
) {
  const ordered = isSorted
    ? rows.toSorted((a, b) => parseServerTime(b.createTime) - parseServerTime(a.createTime))
    : rows
  const months = groupBy(ordered, ({ createTime }) => monthOf(createTime))
  const [first, last] = [rows[0], rows.at(-1)].map((row) => formatTime(row?.createTime))
  // Whether the loaded rows have passed this month, so that later pages of the list have no rows of it. If the latest
  // rows don't come first, this is certain only for the months between the first and the last row.
  const isBetweenLoadedMonths = (month: string) =>
    first < last ? month > first && month < last : !!last && month > last
  const isMonthComplete = (month: string) => months.has(month) || isWhole || isBetweenLoadedMonths(month)
  const wanted = shown?.filter(isMonthComplete) ?? [...months.keys()]
  return wanted.map((month) => ({ month, rows: months.get(month) ?? [] }))
}
