import { orderStatus } from '@/api/codes/order'
import { collageStatuses } from '@/api/codes/promotion'
import type { CollageGroup } from '@/api/collage'

/**
 * Whether an order belongs to its group purchase. An unpaid order does so only while others can still join the group:
 * after that, its payment puts it into a new group. A cancelled order does so only if the whole group has failed.
 */
export function isInGroup(status: number | undefined, group: CollageGroup): boolean {
  if (status === orderStatus.toPay) return group.status === collageStatuses.forming
  return status !== orderStatus.cancelled || group.status === collageStatuses.failed
}
