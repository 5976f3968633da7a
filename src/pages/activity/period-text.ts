import { displayFilters } from '@/utils/filters'

/** "2025/03/08 09:00-17:30"; over several days both ends have their date. */
export function periodText(start?: string, end?: string): string {
  const full = 'YYYY/MM/DD HH:mm'
  const isOneDay = displayFilters.parseTime(start) === displayFilters.parseTime(end)
  return `${displayFilters.parseTime(start, full)}-${displayFilters.parseTime(end, isOneDay ? 'HH:mm' : full)}`
}
