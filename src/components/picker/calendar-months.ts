import { serverNow } from '@/utils/server-clock'
import { formatTime } from '@/utils/server-time'

type Time = Date | string | number

/** Returns the day of a time in the shop's time zone, as "YYYY-MM-DD". Such texts can be compared with < and >. */
export const dayOf = (time: Time = serverNow()) => formatTime(time, 'YYYY-MM-DD')

export interface CalendarCell {
  number: number | ''
  /** Day as "YYYY-MM-DD". Empty for cells before the first and after the last day of the month. */
  day: string
  disabled: boolean
}

export interface CalendarMonth {
  year: string
  month: string
  cells: CalendarCell[]
}

interface Span {
  minDate?: Time
  maxDate?: Time
  /**
   * Whether the calendar is in a sheet. By default, a sheet shows the current month and the next five. A calendar in
   * the page shows the current month and the five before it, each as a grid of six weeks.
   */
  isSheet: boolean
}

/**
 * Returns the months from `minDate` to `maxDate`. If one of these limits is missing, `isSheet` decides on the first or
 * last month.
 */
export function listMonths({ minDate, maxDate, isSheet }: Span): CalendarMonth[] {
  const min = minDate ? dayOf(minDate) : ''
  const max = maxDate ? dayOf(maxDate) : ''
  const first = min ? monthsSinceYearZero(min) : monthsSinceYearZero(dayOf()) - (isSheet ? 0 : 5)
  const last = max ? monthsSinceYearZero(max) : monthsSinceYearZero(dayOf()) + (isSheet ? 5 : 0)

  return Array.from({ length: Math.max(last - first + 1, 0) }, (_, index) => {
    const start = new Date(Date.UTC(Math.floor((first + index) / 12), (first + index) % 12))
    const cells = listDays(start, isSheet).map(({ number, day }) => ({
      number,
      day,
      disabled: !day || day < min || (!!max && day > max),
    }))
    const [year, month] = start.toISOString().split('-')
    return { year, month, cells }
  })
}

const monthsSinceYearZero = (day: string) => Number(day.slice(0, 4)) * 12 + Number(day.slice(5, 7)) - 1

function listDays(firstDay: Date, isSheet: boolean) {
  const [year, month, before] = [firstDay.getUTCFullYear(), firstDay.getUTCMonth(), firstDay.getUTCDay()]
  const length = isSheet ? before + new Date(Date.UTC(year, month + 1, 0)).getUTCDate() : 42
  return Array.from({ length }, (_, index) => {
    const date = new Date(Date.UTC(year, month, 1 - before + index))
    const isOurs = date.getUTCMonth() === month
    return {
      number: isOurs || !isSheet ? date.getUTCDate() : ('' as const),
      day: isOurs ? date.toISOString().slice(0, 10) : '',
    }
  })
}
