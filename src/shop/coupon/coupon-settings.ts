import type { CmsLink } from '@/api/cms'
import type { Margins } from '@/shop/block/settings'

/** What a retailer can set for a block of coupons. */
export interface CouponSettings extends Margins {
  /** 1: below each other, `rowCouponNum` in a row; else sideways. */
  style?: number
  rowCouponNum?: number
  /** 1: on a light ground. */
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
