import type { DeliveryMode } from '@/api/checkout'
import { formatTime, serverTime } from '@/utils/server-time'

const hour = 3_600_000

/** Of a date as the shop's calendar has it. */
export const weekday = (date: string) => '日一二三四五六'[new Date(serverTime(date) + 8 * hour).getUTCDay()]

/** Some services write its midnight behind a day. */
export const dayText = (date?: string | null) => (date ? `${formatTime(date, 'YYYY-MM-DD')}(星期${weekday(date)})` : '')
/** None where the day alone was chosen; some have no end. */
export const hoursText = ({ estimateStartTime, estimateEndTime }: DeliveryMode) =>
  [estimateStartTime, estimateEndTime].filter(Boolean).join('-')
