import { serverNow } from '@/utils/server-clock'
import { formatTime, parseServerTime } from '@/utils/server-time'

const dayNumberOf = (time: number) => parseServerTime(formatTime(time, 'YYYY-MM-DD')) / 86_400_000

/**
 * Returns the time of a message as text, such as "昨天 23:10". "昨天" means the previous calendar day, even if that was
 * only an hour ago.
 */
export function formatMessageTime(time?: string | number | Date): string {
  const moment = parseServerTime(time)
  const daysAgo = dayNumberOf(serverNow()) - dayNumberOf(moment)
  if (daysAgo > 2) return formatTime(moment, 'M/D HH:mm')
  return ({ 1: '昨天 ', 2: '前天 ' }[daysAgo] ?? '') + formatTime(moment, 'HH:mm')
}
