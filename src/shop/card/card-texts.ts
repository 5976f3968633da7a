import { cardStatuses } from '@/api/codes/card'
import { formatTime } from '@/utils/server-time'

export interface CardTerms {
  createTime?: number
  bindTime?: number
  /** Nothing: never. */
  expiredTime?: number
}

/** How long a card is good for. */
export function validityOf({ createTime, bindTime, expiredTime }: CardTerms) {
  if (!expiredTime) return '永久有效'
  const [from, until] = [createTime || bindTime, expiredTime].map((time) => formatTime(time, 'YYYY/MM/DD'))
  return from ? `有效期${from}-${until}` : `有效期至${until}`
}

/** What lies over a card that is of no use any more, by its `status`. */
export const stampOf = (status = 0, used: string) =>
  ({ [cardStatuses.used]: used, [cardStatuses.expired]: '已过期' })[status]
