import type { CmsLink } from '@/api/cms'
import type { Margins } from '@/shop/block/settings'

/** Settings that the retailer can choose for a block of coupons. */
export interface CouponSettings extends Margins {
  /** 1: rows with `rowCouponNum` coupons each. Other values: one row that scrolls sideways. */
  style?: number
  rowCouponNum?: number
  /** 1: the coupons have a light background. Other values: a coloured one. */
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
