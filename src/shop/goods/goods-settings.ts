import type { CmsModule, CmsModuleGoods } from '@/api/cms'
import type { Id } from '@/api/types'
import type { GoodsPriceSettings } from '@/utils/goods-price'

type Size = number | string

/** What a retailer can set for a block of goods. Pages that draw the tiles by themselves set what they need. */
export interface GoodsSettings extends GoodsPriceSettings {
  /** 1 tiles, `lineNum` in a row; 2 rows with the picture at their left; 3 small tiles side by side. */
  style?: number
  lineNum?: number
  /** Two in a row: 1 a grid, else a waterfall. */
  displayStyle?: number
  /** 4: a ranking, with a badge of the style `sortImgStyle` on every row. */
  type?: number
  sortImgStyle?: number

  /** 1 white, 2 with a shadow, 3 with a border; else nothing behind the goods. */
  goodsStyle?: number
  /** As the picture's, when it is the empty text. */
  goodsBorderRadius?: Size
  imgBorderRadius?: Size
  /** 3: all corners of the picture are round, not only those at the card's edge. */
  imgBorderRadiusStyle?: number
  imgBorderRadiusUse?: boolean
  /** The picture's edge in a row that stands beside a list of categories. */
  categoryImageWidth?: Size

  showName?: boolean
  /** 2: bold. */
  textStyle?: number
  textSize?: Size
  /** 2: centred. */
  textAlignStyle?: number
  showStoreWidth?: boolean
  storeWidth?: Size

  showBuyPoint?: boolean
  showHermesLabel?: boolean
  showPrice?: boolean
  showSellOut?: boolean
  showCorner?: boolean
  showSalesNum?: boolean
  showComment?: boolean

  showBuyButton?: boolean
  /** "1" a filled button, "2" an outlined one, else a glyph's name. */
  buyButtonStyle?: string
  buyButtonText?: string
  buyButtonColor?: string

  showMerchant?: boolean
  /** Shown unless it is false. */
  showMerchantLogo?: boolean
  showStoreName?: boolean
  /** Shops nearby look like all others. */
  cmsHideO2oMerchant?: boolean
  showDelivery?: boolean
  startPrice?: boolean
  distributionPrice?: boolean
  distributionTime?: boolean
  awayFrom?: boolean
  showBottomLine?: boolean
  isLastItem?: boolean

  /** A tap is only recorded. */
  disabledGoDetail?: boolean
  disabledGoStore?: boolean
}

export interface GoodsRow extends CmsModuleGoods {
  /** The live room in which the goods are being sold. */
  live?: Id | false
}

/** What every tile is drawn from. */
export interface GoodsTile {
  item: GoodsRow
  templateVariable: GoodsSettings
  /** The block that the tile belongs to, so that its taps can be told. */
  itemObject?: CmsModule
  /** The page's kind; 3 is the points mall. */
  cmsPageType?: number
}

/** What every layout is drawn from. */
export interface GoodsList extends Omit<GoodsTile, 'item'> {
  list: GoodsRow[]
}
