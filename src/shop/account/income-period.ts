import { serverNow } from '@/utils/server-clock'
import { formatTime } from '@/utils/server-time'

/** First and last day of a period, with or without a time of day. Two empty strings mean all time. */
export type Period = [from: string, until: string]

const day = 24 * 60 * 60 * 1000
const toDateText = (time: number) => new Date(time).toISOString().slice(0, 10)

/** Returns the period of a tab: today for 0, this week from Monday to Sunday for 1, this month until today for 2. */
export function daysOfTab(tab: number, now = serverNow()): Period {
  const today = formatTime(now, 'YYYY-MM-DD')
  if (tab !== 1) return [tab ? `${today.slice(0, 7)}-01` : today, today]
  const start = Date.parse(today)
  const monday = start - ((new Date(start).getUTCDay() + 6) % 7) * day
  return [toDateText(monday), toDateText(monday + 6 * day)]
}

/** Returns the first and last day of a month. The last day is always the 31st, in shorter months, too. */
export const daysOfMonth = (month: string): Period => (month ? [`${month}-01`, `${month}-31`] : ['', ''])

export const withTimesOfDay = ([from, until]: Period): Period => [
  from && `${from} 00:00:00`,
  until && `${until} 23:59:59`,
]
