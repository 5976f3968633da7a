/*
 * Picks the one moment at which an order changes without anyone acting on it: the end of its
 * group, the start of the balance payment or the payment deadline. Gives undefined if there is
 * none.
 */
import type { CollageGroup } from '@/api/collage'
import { collageStatuses } from '@/api/hermes-codes'
import type { OrderHeader } from '@/api/my-order'
import { countDownTypes } from '@/api/order-codes'
import { orderStatus } from '@/api/order-status'
import { presellStatus } from '@/api/presell-status'

type Order = Pick<OrderHeader, 'orderStatus' | 'countDownType' | 'countDownEndTimeStr' | 'presell'> & {
  groupDetail?: CollageGroup
}

/** When time alone changes an order, or its group. */
export function changesAt({ orderStatus: status, countDownType, countDownEndTimeStr, presell, groupDetail }: Order) {
  // Once an order no longer waits for payment, its countdown is ignored, and only a group that is
  // still forming can change it.
  if (status !== orderStatus.toPay)
    return groupDetail?.status === collageStatuses.forming ? groupDetail.expiredTime : undefined
  // Comes before the deadline, since a pre-sale in this status waits for the balance payment to
  // open.
  if (presell?.status === presellStatus.waiting) return presell.presellStartTime
  return presell || countDownType === countDownTypes.toPay ? countDownEndTimeStr : undefined
}
