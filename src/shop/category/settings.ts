import type { GoodsSettings } from '@/shop/goods/goods-settings'

/** Settings that the retailer can choose for the categories. */
export interface CategorySettings {
  /**
   * Layout of the categories:
   * - 1: menu of the first level, with the lower levels beside it.
   * - 2: first and second level, one below the other.
   * - 3: menu of the first level, with goods beside it.
   * - 4: first level at the top. Below it, a menu of the second level with goods beside it.
   */
  style?: number
  /** Look of the second level in layout 2. 0 shows names, 128 or 180 shows pictures with this width in rpx. */
  categoryStyle?: number
  /** Whether there are tabs above the groups of layout 1. Missing means yes. */
  showMenu?: boolean
  // Colours of the menu:
  color?: string
  activeFontColor?: string
  activeColor?: string
  /** Mark of the chosen entry in the menu. 1 is a bar, 2 is a ring. */
  leftStyle?: number
  // Settings for the goods:
  buyBtn?: boolean
  buyButtonColor?: GoodsSettings['buyButtonColor']
  buyButtonStyle?: GoodsSettings['buyButtonStyle']
  buyButtonText?: GoodsSettings['buyButtonText']
  showSales?: boolean
  showLabel?: boolean
  goodSell?: boolean
  scribingPrice?: boolean
}
