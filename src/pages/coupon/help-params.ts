import { ShareBizType } from '@/api/codes/share'
import type { Id } from '@/api/types'

/** What a friend's link stands for. */
export const helpParams = (hermesId: Id, couponHelpRecordId: Id) => ({
  type: ShareBizType.couponHelp,
  bizValue: JSON.stringify({ hermesId, couponHelpRecordId }),
})
