import { serverNow } from '@/utils/server-clock'
import { formatTime, parseServerTime } from '@/utils/server-time'
import type { PickerColumn } from './picker-options'

export type DateInput = Date | string | number | null

/** Year, month (0 to 11), day, hour, minute and second in the shop's time zone. */
export type DateParts = number[]

const units = ['年', '月', '日', '时', '分', '秒']

/** Returns a time in ms. A time of day without a date means today. */
export function toTimestamp(value: DateInput): number {
  const isTimeOfDay = typeof value === 'string' && /^\d{1,2}:/.test(value)
  return parseServerTime(isTimeOfDay ? `${formatTime(serverNow(), 'YYYY-MM-DD')} ${value}` : (value ?? NaN))
}

/** Returns the parts of a time, or of the current time if the value isn't valid. */
export function toDateParts(value: DateInput): DateParts {
  const text = formatTime(toTimestamp(value) || serverNow(), 'YYYY M D HH mm ss')
  return text.split(' ').map((part, index) => Number(part) - (index === 1 ? 1 : 0))
}

export function formatDateParts([year, month, day, hour, minute, second]: DateParts, format: string): string {
  return formatTime(`${year}-${month + 1}-${day} ${hour}:${minute}:${second}`, format)
}

/**
 * Returns the smallest and the largest possible value of a part, such as of the day. They depend on the parts before
 * it.
 */
function valueRangeOf(part: number, moment: DateParts, min: DateParts, max: DateParts): [number, number] {
  const isAtLimit = (bound: DateParts) => bound.slice(0, part).every((value, index) => value === moment[index])
  const lastDay = new Date(Date.UTC(moment[0], moment[1] + 1, 0)).getUTCDate()
  return [
    isAtLimit(min) ? min[part] : [0, 0, 1, 0, 0, 0][part],
    isAtLimit(max) ? max[part] : [0, 11, lastDay, 23, 59, 59][part],
  ]
}

/** Returns `moment`, or the nearest limit if it is too early or too late. */
export function clampDateParts(moment: DateParts, min: DateParts, max: DateParts): DateParts {
  const timestampOf = ([year, month, ...rest]: DateParts) => Date.UTC(year, month, ...rest)
  if (timestampOf(moment) < timestampOf(min)) return min
  return timestampOf(moment) > timestampOf(max) ? max : moment
}

/**
 * Corrects each part that isn't possible after a change of the parts before it. 29 February becomes 28 February in a
 * year without a leap day.
 */
export function correctDateParts(moment: DateParts, min: DateParts, max: DateParts): DateParts {
  const fitted = [...moment]
  for (const part of units.keys()) {
    const [from, to] = valueRangeOf(part, fitted, min, max)
    fitted[part] = Math.min(Math.max(fitted[part], from), to)
  }
  return fitted
}

export function listColumns(
  parts: readonly number[],
  moment: DateParts,
  min: DateParts,
  max: DateParts,
): PickerColumn[] {
  return parts.map((part) => {
    const [from, to] = valueRangeOf(part, moment, min, max)
    const values = Array.from({ length: Math.max(to - from + 1, 0) }, (_, index) => from + index)
    return { values: values.map((value) => ({ value, label: `${part === 1 ? value + 1 : value}${units[part]}` })) }
  })
}
