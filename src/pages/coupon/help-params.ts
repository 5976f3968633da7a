import type { Id } from '@/api/types'

/** What a friend's link stands for. */
export const helpParams = (hermesId: Id, couponHelpRecordId: Id) => ({
  type: 55,
  bizValue: JSON.stringify({ hermesId, couponHelpRecordId }),
})
