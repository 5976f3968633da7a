import type { DeliveryMode } from '@/api/checkout'
import { formatTime, parseServerTime } from '@/utils/server-time'

const hour = 3_600_000

/** Returns the weekday of a date in Beijing time, such as "三" for Wednesday. */
export const weekdayOf = (date: string) => '日一二三四五六'[new Date(parseServerTime(date) + 8 * hour).getUTCDay()]

/**
 * Returns a date with its weekday, such as "2026-05-20(星期三)". Some services add a time to the date, which isn't shown.
 */
export const dateWithWeekday = (date?: string | null) =>
  date ? `${formatTime(date, 'YYYY-MM-DD')}(星期${weekdayOf(date)})` : ''
/** Returns the hours of a delivery, such as "08:00-10:00". The end may be missing, or both if only a day was chosen. */
export const hoursText = ({ estimateStartTime, estimateEndTime }: DeliveryMode) =>
  [estimateStartTime, estimateEndTime].filter(Boolean).join('-')
