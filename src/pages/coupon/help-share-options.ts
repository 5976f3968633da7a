import { ShareBizType } from '@/api/codes/share'
import type { Id } from '@/api/types'

/** Returns the share options for a link by which friends help to unlock a coupon. */
export const helpShareOptionsOf = (hermesId: Id, couponHelpRecordId: Id) => ({
  type: ShareBizType.couponHelp,
  bizValue: JSON.stringify({ hermesId, couponHelpRecordId }),
})
