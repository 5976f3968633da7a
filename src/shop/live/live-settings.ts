import type { Margins, Size } from '@/shop/block/settings'

/** Settings that the retailer chooses for a block of live rooms. */
export interface LiveSettings extends Margins {
  /**
   * Layout of the rooms. 2 shows all of them, one below the other. Any other value shows one room at a time, in turns.
   */
  style?: number
  borderRadius?: Size
  imgRadius?: Size
  /** Position of the room's state. 1 is on the cover, 2 beside the cover. */
  liveStateStyle?: number
  showZanNum?: boolean
  /** Icon beside the number of likes. 1 is a heart, any other value a thumb. */
  zanImgStyle?: number
}
