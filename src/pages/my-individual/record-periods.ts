import { serverNow } from '@/utils/server-clock'
import { formatTime, twoDigits } from '@/utils/server-time'

/**
 * Returns the date that is this number of months before `today`, on the same day of the month. If that month is too
 * short, returns its last day.
 */
function dayMonthsEarlier(today: string, months: number) {
  const [year, month, day] = today.split('-').map(Number)
  const monthNumber = year * 12 + month - 1 - months
  const [startYear, startMonth] = [Math.floor(monthNumber / 12), (monthNumber % 12) + 1]
  const lastDay = new Date(Date.UTC(startYear, startMonth, 0)).getUTCDate()
  return `${startYear}-${twoDigits(startMonth)}-${twoDigits(Math.min(day, lastDay))}`
}

export function recordPeriodOptions(now = serverNow()) {
  const today = formatTime(now, 'YYYY-MM-DD')
  return [1, 3, 6, 12].map((months, value) => ({
    value,
    text: months === 12 ? '最近1年' : `最近${months}个月`,
    createTimeStart: `${dayMonthsEarlier(today, months)} 00:00:00`,
    createTimeEnd: `${today} 23:59:59`,
  }))
}
