import type { GoodsSettings } from '@/shop/goods/goods-settings'

/** What a retailer can set for the categories. */
export interface CategorySettings {
  /**
   * Beside the first level as a menu: 1 the lower categories, 3 goods. 2: all levels below each other. 4: the first level on
   * top, the second as the menu, and goods.
   */
  style?: number
  /** How the second level looks in layout 2: 0 words; 128 or 180 pictures of that size. */
  categoryStyle?: number
  /** The tabs over the groups stand there unless it is false. */
  showMenu?: boolean
  // The menu:
  color?: string
  activeFontColor?: string
  activeColor?: string
  /** The chosen entry is marked by 1 a bar, 2 a ring. */
  leftStyle?: number
  // The goods:
  buyBtn?: boolean
  buyButtonColor?: GoodsSettings['buyButtonColor']
  buyButtonStyle?: GoodsSettings['buyButtonStyle']
  buyButtonText?: GoodsSettings['buyButtonText']
  showSales?: boolean
  showLabel?: boolean
  goodSell?: boolean
  scribingPrice?: boolean
}
