import { serverNow } from '@/utils/server-clock'
import { formatTime, serverTime } from '@/utils/server-time'
import type { PickerColumn } from './picker-options'

export type DateInput = Date | string | number | null

/** Year, month (from 0), day, hour, minute and second by the shop's clock. */
export type Moment = number[]

const units = ['年', '月', '日', '时', '分', '秒']

/** A time of day alone means today's. */
export function readTime(value: DateInput): number {
  const isTimeOfDay = typeof value === 'string' && /^\d{1,2}:/.test(value)
  return serverTime(isTimeOfDay ? `${formatTime(serverNow(), 'YYYY-MM-DD')} ${value}` : (value ?? NaN))
}

/** Now, for what is no time. */
export function momentOf(value: DateInput): Moment {
  const text = formatTime(readTime(value) || serverNow(), 'YYYY M D HH mm ss')
  return text.split(' ').map((part, at) => Number(part) - (at === 1 ? 1 : 0))
}

export function formatMoment([year, month, day, hour, minute, second]: Moment, format: string): string {
  return formatTime(`${year}-${month + 1}-${day} ${hour}:${minute}:${second}`, format)
}

/** From where to where a part can go, given the parts before it. */
function rangeOf(part: number, moment: Moment, min: Moment, max: Moment): [number, number] {
  const isAt = (bound: Moment) => bound.slice(0, part).every((value, at) => value === moment[at])
  const lastDay = new Date(Date.UTC(moment[0], moment[1] + 1, 0)).getUTCDate()
  return [isAt(min) ? min[part] : [0, 0, 1, 0, 0, 0][part], isAt(max) ? max[part] : [0, 11, lastDay, 23, 59, 59][part]]
}

/** The moment itself, or the bound that it lies beyond. */
export function clampMoment(moment: Moment, min: Moment, max: Moment): Moment {
  const time = ([year, month, ...rest]: Moment) => Date.UTC(year, month, ...rest)
  if (time(moment) < time(min)) return min
  return time(moment) > time(max) ? max : moment
}

/** Each part stays where it is, or goes to the nearest end of what the parts before it leave: 29 February, then 28. */
export function fitMoment(moment: Moment, min: Moment, max: Moment): Moment {
  const fitted = [...moment]
  for (const part of units.keys()) {
    const [from, to] = rangeOf(part, fitted, min, max)
    fitted[part] = Math.min(Math.max(fitted[part], from), to)
  }
  return fitted
}

export function listColumns(parts: readonly number[], moment: Moment, min: Moment, max: Moment): PickerColumn[] {
  return parts.map((part) => {
    const [from, to] = rangeOf(part, moment, min, max)
    const values = Array.from({ length: Math.max(to - from + 1, 0) }, (_, at) => from + at)
    return { values: values.map((value) => ({ value, label: `${part === 1 ? value + 1 : value}${units[part]}` })) }
  })
}
