// Settings that the retailer can choose for each kind of block. Colours are CSS colours, or theme variables such as
// "$--primary-c".

import type { CmsLink, CmsModule } from '@/api/cms'
import type { Id } from '@/api/types'
import type { Margins, NavbarSettings, Size } from '@/shop/block/settings'
import type { GoodsSettings } from '@/shop/goods/goods-settings'
import type { NavEntry } from './nav-pages'
import type { StoreSettings } from '@/shop/store/use-store-style'

interface LinkedPicture {
  id?: Id
  imgSrc: string
  link?: CmsLink
}

export interface Notice {
  id?: Id
  text: string
  icon?: string
  showIcon?: boolean
  link?: CmsLink
}
export interface BulletinSettings extends Margins {
  list?: Notice[]
  /** 1: the next notice slides in from below. Other values: from the right. */
  direction?: number
  /** 2: `backgroundImage` is shown. Other values: `backgroundColor` is shown. */
  backgroundStyle?: number
  backgroundColor?: string
  backgroundImage?: string
  /** 2: solid border. 3: dashed border. Other values: no border. */
  borderStyle?: number
  borderColor?: string
  borderRadius?: Size
  fontColor?: string
}

export interface CountDownSettings extends Margins {
  /** Start and end of the event, in the server's time. */
  timeRange?: (string | undefined)[]
  /** 1: the number of days is shown, too. */
  dimensionStyle?: number
  /** Whether `copywriting` is shown. If missing: yes. */
  showText?: boolean
  copywriting?: string
  position?: 'left' | 'center' | 'right'
  /** 1: `backgroundColor` is shown. Other values: `imgSrc` is shown. */
  backgroundStyle?: number
  backgroundColor?: string
  imgSrc?: string
  copywritingColor?: string
  colonColor?: string
  cuteTextColor?: string
  cuteBackgroundColor?: string
  linkSwitch?: boolean
  link?: CmsLink
}

export interface GapSettings {
  gapNum?: Size
  bgColor?: string
  /** 2: the space has a line across it. */
  style?: number
  lineType?: 'solid' | 'dashed' | 'dotted'
  lineColor?: string
}

export interface GoodsBlockSettings extends GoodsSettings, Margins {
  // The background is shown only if `type` is 4, a ranking of goods.
  backgroundColor?: string
  backgroundImage?: string
}
export interface GoodsRecommendSettings extends GoodsSettings, Margins {
  titleSwitch?: boolean
  titleName?: string
  titleNameColor?: string
  titleNameFontSize?: Size
  titleNameStyle?: TitleSettings['textStyle']
  /** Decoration on both sides of the title. 1: lines. 2: `leftIcon` and `rightIcon`. */
  splitStyle?: number
  leftIcon?: string
  rightIcon?: string
}
export interface GoodsSubjectSettings extends GoodsSettings, Margins {
  /** Picture that links to a special subject. It is shown only if `type` is 3. */
  specialSubjectImg?: string
  /** 2: the picture is behind the goods. Other values: above them. */
  specialSubjectImgStyle?: number
  specialSubjectImgMargin?: Size
  specialSubjectLink?: CmsLink
  /** 2: the goods are on a white card. */
  specialSubjectBgOpen?: number
  specialSubjectBgRadius?: Size
  specialSubjectBgMargin?: Size
}

/** Area of a picture with its own link. Position and size are fractions of the picture, from 0 to 1. */
export interface PictureZone {
  left?: number
  top?: number
  width?: number
  height?: number
  link?: CmsLink
}
export interface ImgMapSettings extends Margins {
  src?: string
  marginPage?: Size
  list?: PictureZone[]
}

export interface ImgTextNavSettings extends Margins {
  list?: NavEntry[][]
  /** Number of entries side by side. If missing: 5. */
  column?: number
  /** 1: pages that the shopper turns. 2: one strip that scrolls sideways. Other values: nothing is shown. */
  scollType?: number
  scollStyle?: 'solid' | 'line' | 'line2'
  scollColor?: string
  radiusType?: Size
  /** 1: `bgColor` is shown. Other values: `bgImg` is shown. */
  bgStyle?: number
  bgColor?: string
  bgImg?: string
  color?: string
  fontSize?: number
  imgSize?: number
}

/**
 * Cell of a picture grid. Its position and size, in rpx, apply only if the retailer has drawn the grid freely: see
 * `style` in `MagicCubeSettings`.
 */
export interface CubeCell {
  imgList?: LinkedPicture[]
  top?: number
  left?: number
  width?: number
  height?: number
}
export interface MagicCubeSettings extends Margins {
  /**
   * 1 to 9: one of the `layouts` in `exampleTemplateMagicCubeImage`. Other values: the retailer has drawn the grid
   * freely.
   */
  style?: number
  magicCubes?: CubeCell[]
  imgInterval?: Size
  radius?: Size
}

/** Words that are shown in turn in a search box. */
interface SearchWords {
  /** 2: popular search words from the server. Other values: `searchWords`. */
  searchWordsType?: number
  searchWords?: { label: string }[]
}
export interface NavBarSettings extends NavbarSettings, SearchWords {
  /**
   * 1: the bar has a search box and, with `showTitle`, a title before it. Other values: the bar has a title and no
   * search box.
   */
  style?: number
  /** Look of the search box, as `frameType` in `SearchSettings`. */
  searchMode?: number
  /** Corner radius of the search box, as `radiusType` in `SearchSettings`. */
  searchBorderRadius?: Size
  /** Place of the search words, as `position` in `SearchSettings`. */
  searchWordsPosition?: number
  strokeColor?: string
  showRight?: boolean
  showCart?: boolean
  showShare?: boolean
  showMore?: boolean
  // Buttons of a bar without a search box:
  showCart2?: boolean
  showShare2?: boolean
  showMore2?: boolean
}

export interface SearchSettings extends Omit<Margins, 'pageMargin'>, SearchWords {
  marginLeft?: Size
  marginRight?: Size
  /** 1: `bgColor` is shown. Other values: `bgIcon` is shown. */
  bgType?: number
  bgColor?: string
  bgIcon?: string
  /** 1: `bgColor` fills the box, and `strokeColor` is its border. Other values: the other way round. */
  frameType?: number
  strokeColor?: string
  radiusType?: Size
  /** 2: text and icons are white. */
  contentColor?: number
  /** 2: the search words are centred. */
  position?: number
  showPhotographIcon?: boolean
  photographIcon?: string
  showScanIcon?: boolean
  scanIcon?: string
  showRight?: boolean
  rightIcon?: { img?: string; link?: CmsLink }
}

export interface SingleImageSettings extends Margins {
  /** 1: pictures one below the other. 2: side by side. */
  style?: number
  list?: LinkedPicture[]
  imgInterval?: Size
  radius?: Size
  /** Width of pictures that are side by side. 1: equal shares of the row. Other values: `singlePicStyle` applies. */
  arrangeStyle?: number
  /** Width of each picture. 1 to 4: 50, 40, 25 or 20 % of the row. 5: `singlePic`. */
  singlePicStyle?: number
  /** Width of each picture in percent of the row. */
  singlePic?: number
}

export interface StoreBlockSettings extends StoreSettings, Margins {
  /** Order of each store's goods, as a key of `saleStatus`. Used only in blocks of recommended stores. */
  ruleSort?: number
  filterBar?: boolean
}

export interface SuspensionSettings {
  data?: Partial<LinkedPicture>
  /**
   * Reaction while the shopper scrolls. 1: the picture disappears until the page rests. 2: it stays. 3: it moves aside
   * until the page rests. Other values: the picture is never shown.
   */
  scrollStyle?: number
  /** 1: the picture is small. */
  iconSize?: number
  showClose?: boolean
}

export interface SwiperSettings extends Margins {
  list?: LinkedPicture[]
  /** 2: the previous and the next picture are partly visible. */
  style?: number
  /**
   * Space between the pictures, if `style` is 2. The visible part of the previous and next picture is always 30 rpx
   * wide.
   */
  imgGap?: Size
  imgRadius?: Size
  /** Time until the next picture, in seconds. */
  carouselInterval?: number
  carouselColor?: string
  carouselStyle?: 'solid' | 'line' | 'line2' | 'num'
  loupe?: boolean
}
/** Settings of a carousel with the pictures of an advert, which replace `list`. */
export interface AdvertSettings extends SwiperSettings {
  adId?: Id
}

export interface Tab {
  title?: string
  subTitle?: string
  /** 2: `pic` is shown instead of the title. */
  titleStyle?: number
  pic?: string
  modules?: CmsModule[]
}
export interface TabsSettings {
  tabs?: Tab[]
  /** 2: all groups of blocks are shown, one below the other. Other values: only the group of the chosen tab. */
  displayStyle?: number
  /** 1: each tab is 200 rpx wide. Other values: the tabs share the width of the page. */
  widthStyle?: number
  /** 2: the texts in the tabs are centred. Other values: they begin on the left. */
  textAlignStyle?: number
  /** 2: there are lines between the tabs. */
  breakStyle?: number
  showSubTitle?: boolean
  backgroundColor?: string
  titleColor?: string
  titleActiveColor?: string
  subTitleColor?: string
  subTitleActiveColor?: string
  /** 2: the chosen tab has a mark, see `checkedStyleSetting`. */
  checkedStyle?: number
  /** Mark of the chosen tab. 1: a line. 2: a smile. 3: a ring. 4: a background. */
  checkedStyleSetting?: number
  checkedStyleColor?: string
  checkedTitleValue?: Size
  checkedBorderRadius?: Size
}

export interface TextSettings extends Omit<Margins, 'pageMargin'> {
  textContent?: string
  fontColor?: string
  fontSize?: Size
  alignment?: 'left' | 'center' | 'right'
  /** Values for the CSS properties `font-weight`, `font-style` and `text-decoration`, in this order. */
  specialStyles?: string[]
  backgroundColor?: string
}

export type TitleStyle = 'bold' | 'italic' | 'underline'

export interface TitleSettings extends Omit<Margins, 'pageMargin'> {
  titleName?: string
  /** 1: plain title. 2: title with a decoration on both sides. */
  style?: number
  /** Decoration if `style` is 2. 1: lines. 2: `leftIcon` and `rightIcon`. */
  splitStyle?: number
  /** Style of the text. A single string may contain several styles. */
  textStyle?: TitleStyle | TitleStyle[]
  color?: string
  lineColor?: string
  bgColor?: string
  fontSize?: Size
  align?: 'left' | 'center' | 'right'
  leftIcon?: string
  rightIcon?: string
  openJump?: boolean
  link?: CmsLink
  /** 2: the link has the text `tip`. Only plain titles show this text. */
  jumpStyle?: number
  tip?: string
  showIcon?: boolean
  icon?: string
}

export interface VideoSettings extends Margins {
  video?: { url?: string }
  /** Address of the video in older pages, which have no `video`. */
  'video.url'?: string
  /** Picture that is shown until the video plays. */
  imagsrc?: string
  /** 1: the video is about as high as it is wide. Other values: it keeps its proportions. */
  videoStyle?: number
  showAutoPlay?: boolean
  showProgressBar?: boolean
  radius?: Size
}
