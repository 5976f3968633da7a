import { formatTime } from '@/utils/server-time'

/**
 * Returns a period as text, such as "2025/03/08 09:00-17:30". If the period ends on another day, the end has its own
 * date.
 */
export function periodText(start?: string, end?: string): string {
  const full = 'YYYY/MM/DD HH:mm'
  const isOneDay = formatTime(start, 'YYYY-MM-DD') === formatTime(end, 'YYYY-MM-DD')
  return `${formatTime(start, full)}-${formatTime(end, isOneDay ? 'HH:mm' : full)}`
}
