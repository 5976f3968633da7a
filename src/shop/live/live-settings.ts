import type { Margins, Size } from '@/shop/block/settings'

/** What a retailer can set for a block of lives. */
export interface LiveSettings extends Margins {
  /** 2: below each other; else they take turns. */
  style?: number
  borderRadius?: Size
  imgRadius?: Size
  /** 1 on the cover, 2 beside it. */
  liveStateStyle?: number
  showZanNum?: boolean
  /** 1: a heart. */
  zanImgStyle?: number
}
