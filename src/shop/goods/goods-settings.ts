import type { CmsModule, CmsModuleGoods } from '@/api/cms'
import type { Id } from '@/api/types'
import type { GoodsPriceSettings } from '@/utils/goods-price'

type Size = number | string

/** Settings that the retailer chooses for a block of goods. */
export interface GoodsSettings extends GoodsPriceSettings {
  /**
   * Layout of the goods.
   * - 1: tiles, `lineNum` in a row
   * - 2: rows with the picture on the left
   * - 3: small tiles in a strip that scrolls sideways
   * - 4: rows with a smaller picture, in the bar with the chosen product
   */
  style?: number
  /** Number of tiles in a row, 1 to 3, if `style` is 1. */
  lineNum?: number
  /** Layout of two tiles in a row. 1 is a grid, any other value a waterfall. */
  displayStyle?: number
  /** Kind of block. 4 is a ranking, in which each row has a badge with its rank. */
  type?: number
  /** Look of the badges in a ranking. */
  sortImgStyle?: number

  /**
   * Card behind each product. 1 is white, 2 is white with a shadow, 3 is white with a border. With any other value,
   * there is no card.
   */
  goodsStyle?: number
  /** Corner radius of the card. If empty, the card uses `imgBorderRadius`. */
  goodsBorderRadius?: Size
  imgBorderRadius?: Size
  /** Corners of the picture that are rounded. 3 means all corners, any other value only those at the card's edge. */
  imgBorderRadiusStyle?: number
  /** Whether all corners of the picture are rounded, regardless of `imgBorderRadiusStyle`. */
  imgBorderRadiusUse?: boolean
  /**
   * Width of the picture in rpx, for rows beside a list of categories. If missing, the picture has the usual width for
   * this `style`.
   */
  categoryImageWidth?: Size

  showName?: boolean
  /** Weight of the product's name. 2 is bold. */
  textStyle?: number
  textSize?: Size
  /** Alignment of the product's name. 2 is centred. */
  textAlignStyle?: number
  /** Whether `storeWidth` sets the width of the product's name. */
  showStoreWidth?: boolean
  /** Width of the product's name, in spite of the setting's name. */
  storeWidth?: Size

  showBuyPoint?: boolean
  showHermesLabel?: boolean
  showPrice?: boolean
  showSellOut?: boolean
  showCorner?: boolean
  showSalesNum?: boolean
  showComment?: boolean

  showBuyButton?: boolean
  /**
   * Look of the cart button. "1" is filled, "2" is outlined, both with a text. Any other value is the name of an icon.
   * Narrow tiles have no room for a text, and show the usual cart icon instead.
   */
  buyButtonStyle?: string
  buyButtonText?: string
  buyButtonColor?: string

  showMerchant?: boolean
  /** Whether the store's logo is shown. Missing means yes. */
  showMerchantLogo?: boolean
  showStoreName?: boolean
  /**
   * Whether each product's store is shown on a single line, even if `showMerchant` is off. Only rows use this setting.
   */
  cmsHideO2oMerchant?: boolean
  showDelivery?: boolean
  startPrice?: boolean
  distributionPrice?: boolean
  distributionTime?: boolean
  awayFrom?: boolean
  showBottomLine?: boolean
  isLastItem?: boolean

  /** Whether a tap on the product is only recorded, without opening the product's page. */
  disabledGoDetail?: boolean
  /** Whether a tap on the store is only recorded, without opening the store's page. */
  disabledGoStore?: boolean
}

export interface GoodsRow extends CmsModuleGoods {
  /** Id of the live room in which the product is being sold, or false if there is none. */
  live?: Id | false
}

/** Props of all goods tiles. */
export interface GoodsTile {
  item: GoodsRow
  templateVariable: GoodsSettings
  /** Block of the page that contains the tile. Taps on the tile are recorded with its id. */
  itemObject?: CmsModule
  /** Kind of the page that contains the tile, from `CmsPageType`. 3 means the points mall. */
  cmsPageType?: number
}

/** Props of all layouts for a list of goods. */
export interface GoodsList extends Omit<GoodsTile, 'item'> {
  list: GoodsRow[]
}
