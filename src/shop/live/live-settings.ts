import type { Margins, Size } from '@/shop/block/settings'

/** Settings that the retailer chooses for a block of live rooms. */
export interface LiveSettings extends Margins {
  /** 2: all rooms are shown below each other. Any other value: the rooms are shown in turns, one at a time. */
  style?: number
  borderRadius?: Size
  imgRadius?: Size
  /** Position of the room's state. 1: on the cover, 2: beside the cover. */
  liveStateStyle?: number
  showZanNum?: boolean
  /** Icon beside the number of likes. 1: a heart, any other value: a thumb. */
  zanImgStyle?: number
}
