import { cardStatuses } from '@/api/codes/card'
import { formatTime } from '@/utils/server-time'

export interface CardValidity {
  createTime?: number
  bindTime?: number
  /** Time at which the card expires. Missing if it never expires. */
  expiredTime?: number
}

/** Returns the text about the card's validity, such as "有效期2024/01/01-2024/12/31". */
export function validityTextOf({ createTime, bindTime, expiredTime }: CardValidity) {
  if (!expiredTime) return '永久有效'
  const [from, until] = [createTime || bindTime, expiredTime].map((time) => formatTime(time, 'YYYY/MM/DD'))
  return from ? `有效期${from}-${until}` : `有效期至${until}`
}

/**
 * Returns the text of the stamp on a used or expired card. `used` is the text for used cards. Other cards have no
 * stamp.
 */
export const stampTextOf = (status = 0, used: string) =>
  ({ [cardStatuses.used]: used, [cardStatuses.expired]: '已过期' })[status]
