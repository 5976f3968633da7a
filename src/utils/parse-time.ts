import { serverNow } from './server-clock'
import { formatTime } from './server-time'

/** A short number is counted in ms from now, so that 60000 gives the time in a minute. */
export function parseTime(value: string | number | Date = serverNow(), format?: string): string {
  const isSpan = /^-?\d{1,12}$/.test(String(value))
  return formatTime(isSpan ? serverNow() + Number(value) : value, format)
}
