import type { GoodsSettings } from '@/shop/goods/goods-settings'

/** What a retailer can set for the categories. */
export interface CategorySettings {
  /** 1 to 4: the layouts of `exampleCategory`. */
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
