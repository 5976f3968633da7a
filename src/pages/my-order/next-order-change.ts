import { countDownTypes, orderStatus, presellStatus } from '@/api/codes/order'
import { collageStatuses } from '@/api/codes/promotion'
import type { CollageGroup } from '@/api/collage'
import type { OrderHeader } from '@/api/my-order'

type TimedOrder = Pick<OrderHeader, 'orderStatus' | 'countDownType' | 'countDownEndTimeStr' | 'presell'> & {
  groupDetail?: CollageGroup
}

/**
 * Returns the next time at which an order or its group changes by itself, such as the end of the time for payment.
 * Pages reload the order then.
 */
export function nextOrderChangeTimeOf({
  orderStatus: status,
  countDownType,
  countDownEndTimeStr,
  presell,
  groupDetail,
}: TimedOrder) {
  if (status !== orderStatus.toPay)
    return groupDetail?.status === collageStatuses.forming ? groupDetail.expiredTime : undefined
  if (presell?.status === presellStatus.waiting) return presell.presellStartTime
  return presell || countDownType === countDownTypes.toPay ? countDownEndTimeStr : undefined
}
