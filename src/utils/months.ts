import { groupBy } from './group-by'
import { serverNow } from './server-clock'
import { formatTime, serverTime, twoDigits } from './server-time'

/** "2024-05", by the shop's clock. */
const monthOf = (time: string | number) => formatTime(time, 'YYYY-MM')
export const monthName = (month: string) => formatTime(month, 'YYYY年MM月')

/** This month and those before it. */
export function latestMonths(count: number, now = serverNow()) {
  const [year, month] = monthOf(now).split('-').map(Number)
  return Array.from({ length: count }, (_, back) => {
    const at = year * 12 + month - 1 - back
    return `${Math.floor(at / 12)}-${twoDigits((at % 12) + 1)}`
  })
}

/** For a menu to filter by; the first option, with the value "", stands for all of them. */
export const monthOptions = (all: string, count = 24) => [
  { text: all, value: '' },
  ...latestMonths(count).map((month) => ({ text: monthName(month), value: month })),
]

/** From the first to the last second of a month; without one, all times. */
export function monthSpan(month: string): [from: string, to: string] {
  if (!month) return ['', '']
  const [year, number] = month.split('-').map(Number)
  const lastDay = new Date(Date.UTC(year, number, 0)).getUTCDate()
  return [`${month}-01 00:00:00`, `${month}-${twoDigits(lastDay)} 23:59:59`]
}

/**
 * Rows of a list under their months, in the order in which they come or, if `isSorted`, the latest first. With `shown`
 * these months stand there even without a row, but only once no later page can bring one.
 */
export function byMonth<Row extends { createTime: string | number }>(
  rows: readonly Row[],
  { shown, isWhole, isSorted }: { shown?: readonly string[]; isWhole?: boolean; isSorted?: boolean } = {},
) {
  const ordered = isSorted ? rows.toSorted((a, b) => serverTime(b.createTime) - serverTime(a.createTime)) : rows
  const months = groupBy(ordered, ({ createTime }) => monthOf(createTime))
  const [first, last] = [rows[0], rows.at(-1)].map((row) => formatTime(row?.createTime))
  // Where the latest don't come first, a later page may bring what was before these rows, or after them.
  const isPassed = (month: string) => (first < last ? month > first && month < last : !!last && month > last)
  const isSettled = (month: string) => months.has(month) || isWhole || isPassed(month)
  const wanted = shown?.filter(isSettled) ?? [...months.keys()]
  return wanted.map((month) => ({ month, rows: months.get(month) ?? [] }))
}
