import { serverNow } from '@/utils/server-clock'
import { formatTime, serverTime } from '@/utils/server-time'

const dayOf = (time: number) => serverTime(formatTime(time, 'YYYY-MM-DD')) / 86_400_000

/** By the calendar: "昨天" is what came before midnight, however few hours ago. */
export function newsTime(time?: string | number | Date): string {
  const moment = serverTime(time)
  const daysAgo = dayOf(serverNow()) - dayOf(moment)
  if (daysAgo > 2) return formatTime(moment, 'M/D HH:mm')
  return ({ 1: '昨天 ', 2: '前天 ' }[daysAgo] ?? '') + formatTime(moment, 'HH:mm')
}
