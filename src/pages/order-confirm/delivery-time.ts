import type { DeliveryDay, DeliveryOption } from '@/api/checkout'
import { formatTime } from '@/utils/server-time'

export interface DeliveryTime {
  estimateDate?: string | null
  estimateStartTime?: string | null
  estimateEndTime?: string | null
}

/**
 * Returns the days that still have free hours: today may have none in the evening. If no day has any hours, all days
 * are returned, and the buyer chooses only a day.
 */
export function availableDaysOf({ estimateDateTimeList: days = [] }: Partial<DeliveryOption> = {}) {
  const withHours = days.filter(({ estimateTimeList }) => estimateTimeList?.length)
  return withHours.length ? withHours : days
}

/** Removes the time that some services add to a date. */
const withoutTime = (date?: string | null) => formatTime(date, 'YYYY-MM-DD')
/** Removes the seconds that some services add to a time. */
const withoutSeconds = (time?: string | null) => time?.slice(0, 5)

/**
 * Fields of a delivery without a time. They are sent as empty texts, since the server would otherwise keep the time of
 * the previous delivery option.
 */
const emptyDeliveryTime: DeliveryTime = { estimateDate: '', estimateStartTime: '', estimateEndTime: '' }
/**
 * Returns the fields of the request for a day and a time slot. If the slot has no end, an empty text is sent, since the
 * server would otherwise keep the end of the previous slot.
 */
export const deliveryTimeFor = (
  { estimateDate, estimateTimeList }: DeliveryDay,
  slot = estimateTimeList?.[0],
): DeliveryTime => ({
  estimateDate,
  estimateStartTime: slot?.beginTime ?? '',
  estimateEndTime: slot?.endTime ?? '',
})

/**
 * Returns the chosen day and time slot. If the slot is no longer available, returns the first slot of that day or,
 * without that day, of the first day.
 */
export function chosenOrFirstTime(days: DeliveryDay[], chosen: DeliveryTime = {}): DeliveryTime {
  const chosenDay = days.find(({ estimateDate }) => withoutTime(estimateDate) === withoutTime(chosen.estimateDate))
  const chosenSlot = chosenDay?.estimateTimeList?.find(
    ({ beginTime }) => withoutSeconds(beginTime) === withoutSeconds(chosen.estimateStartTime),
  )
  const day = chosenDay ?? days[0]
  return day ? deliveryTimeFor(day, chosenSlot) : emptyDeliveryTime
}
