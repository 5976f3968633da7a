import type { DeliveryDay, DeliveryOption } from '@/api/checkout'
import { formatTime } from '@/utils/server-time'

export interface DeliveryTime {
  estimateDate?: string | null
  estimateStartTime?: string | null
  estimateEndTime?: string | null
}

/** Today has no hours left in the evening. Where no day has any, the day alone is chosen. */
export function daysOf({ estimateDateTimeList: days = [] }: Partial<DeliveryOption> = {}) {
  const withHours = days.filter(({ estimateTimeList }) => estimateTimeList?.length)
  return withHours.length ? withHours : days
}

/** What is held comes with more behind it from some services: a time behind the day, seconds behind the hour. */
const dayOf = (date?: string | null) => formatTime(date, 'YYYY-MM-DD')
const hourOf = (time?: string | null) => time?.slice(0, 5)

/** Said, or the hour of another way would stay. */
export const noTime: DeliveryTime = { estimateDate: '', estimateStartTime: '', estimateEndTime: '' }
/** An hour without an end says so, too. */
export const timeIn = (
  { estimateDate, estimateTimeList }: DeliveryDay,
  slot = estimateTimeList?.[0],
): DeliveryTime => ({
  estimateDate,
  estimateStartTime: slot?.beginTime ?? '',
  estimateEndTime: slot?.endTime ?? '',
})

/** The held day and hours as far as they are still on offer, else the first; none where there are none. */
export function timeOnOffer(days: DeliveryDay[], held: DeliveryTime = {}): DeliveryTime {
  const day = days.find(({ estimateDate }) => dayOf(estimateDate) === dayOf(held.estimateDate)) ?? days[0]
  const isHeld = ({ beginTime }: { beginTime?: string }) => hourOf(beginTime) === hourOf(held.estimateStartTime)
  return day ? timeIn(day, day.estimateTimeList?.find(isHeld)) : noTime
}
