import type { CmsLink } from '@/api/cms'
import type { Margins } from '@/shop/block/settings'

/** Settings that the retailer can choose for a block of coupons. */
export interface CouponSettings extends Margins {
  /**
   * Arrangement of the coupons. 1 means rows with `rowCouponNum` coupons each, any other value means one row that
   * scrolls sideways.
   */
  style?: number
  rowCouponNum?: number
  /** Background of the coupons. 1 is light, any other value is coloured. */
  couponStyle?: number
  couponColor?: string
  freightCouponColor?: string
  showFloorTitle?: boolean
  floorTitle?: string
  floorBgColor?: string
  tip?: string
  showIcon?: boolean
  iconPath?: string
  link?: CmsLink
}
