import type { CmsLink, CmsModule } from '@/api/cms'
import type { Id } from '@/api/types'
import type { Margins, NavbarSettings, Size } from '@/shop/block/settings'
import type { GoodsSettings } from '@/shop/goods/goods-settings'
import type { NavEntry } from './nav-pages'
import type { StoreSettings } from '@/shop/store/use-store-style'

/** What a retailer can set for each kind of block. Colours are theme tokens or CSS; the other blocks follow the same words. */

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
  /** 1: one comes up after the other; else from the right. */
  direction?: number
  /** 2: the picture in the place of the colour. */
  backgroundStyle?: number
  backgroundColor?: string
  backgroundImage?: string
  /** 2 a line, 3 dashes. */
  borderStyle?: number
  borderColor?: string
  borderRadius?: Size
  fontColor?: string
}

export interface CountDownSettings extends Margins {
  /** Start and end, in the shop's time. */
  timeRange?: (string | undefined)[]
  /** 1: with days. */
  dimensionStyle?: number
  /** Shown unless it is false. */
  showText?: boolean
  copywriting?: string
  position?: 'left' | 'center' | 'right'
  /** 1 the colour, else the picture. */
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
  /** 2: with a line across. */
  style?: number
  lineType?: 'solid' | 'dashed' | 'dotted'
  lineColor?: string
}

export interface GoodsBlockSettings extends GoodsSettings, Margins {
  // With `type` 4:
  backgroundColor?: string
  backgroundImage?: string
}
export interface GoodsRecommendSettings extends GoodsSettings, Margins {
  titleSwitch?: boolean
  titleName?: string
  titleNameColor?: string
  titleNameFontSize?: Size
  titleNameStyle?: TitleSettings['textStyle']
  /** 1: between lines; 2: between pictures. */
  splitStyle?: number
  leftIcon?: string
  rightIcon?: string
}
export interface GoodsSubjectSettings extends GoodsSettings, Margins {
  /** With `type` 3. */
  specialSubjectImg?: string
  /** 2: behind the goods. */
  specialSubjectImgStyle?: number
  specialSubjectImgMargin?: Size
  specialSubjectLink?: CmsLink
  /** 2: the goods stand on a white card. */
  specialSubjectBgOpen?: number
  specialSubjectBgRadius?: Size
  specialSubjectBgMargin?: Size
}

/** Its parts count from 0 to 1 of the picture. */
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
  /** How many stand side by side. */
  column?: number
  /** 1: pages that are turned; 2: one strip. */
  scollType?: number
  scollStyle?: 'solid' | 'line' | 'line2'
  scollColor?: string
  radiusType?: Size
  /** 1 the colour, else the picture. */
  bgStyle?: number
  bgColor?: string
  bgImg?: string
  color?: string
  fontSize?: number
  imgSize?: number
}

/** Size and place count in layouts that the retailer has drawn freely. */
export interface CubeCell {
  imgList?: LinkedPicture[]
  top?: number
  left?: number
  width?: number
  height?: number
}
export interface MagicCubeSettings extends Margins {
  /** 1 to 9: the `layouts` of `exampleTemplateMagicCubeImage`; else drawn freely. */
  style?: number
  magicCubes?: CubeCell[]
  imgInterval?: Size
  radius?: Size
}

/** 2: hot ones, else `searchWords`. */
interface SearchWords {
  searchWordsType?: number
  searchWords?: { label: string }[]
}
export interface NavBarSettings extends NavbarSettings, SearchWords {
  /** 1: with a search box, whose bar has buttons of its own. */
  style?: number
  /** The box's `frameType`, `radiusType` and `position`, as in `SearchSettings`. */
  searchMode?: number
  searchBorderRadius?: Size
  searchWordsPosition?: number
  strokeColor?: string
  showRight?: boolean
  showCart?: boolean
  showShare?: boolean
  showMore?: boolean
  // Without the search box:
  showCart2?: boolean
  showShare2?: boolean
  showMore2?: boolean
}

export interface SearchSettings extends Omit<Margins, 'pageMargin'>, SearchWords {
  marginLeft?: Size
  marginRight?: Size
  /** 1 the colour, else the picture. */
  bgType?: number
  bgColor?: string
  bgIcon?: string
  /** 1: `bgColor` fills the box and `strokeColor` frames it; else the other way round. */
  frameType?: number
  strokeColor?: string
  radiusType?: Size
  /** 2: white. */
  contentColor?: number
  /** 2: centred. */
  position?: number
  showPhotographIcon?: boolean
  photographIcon?: string
  showScanIcon?: boolean
  scanIcon?: string
  showRight?: boolean
  rightIcon?: { img?: string; link?: CmsLink }
}

export interface SingleImageSettings extends Margins {
  /** 1 below, 2 beside each other. */
  style?: number
  list?: LinkedPicture[]
  imgInterval?: Size
  radius?: Size
  /** 1: they share the row; else each is as wide as `singlePicStyle` says: 1 to 4 are 50, 40, 25, 20 %, 5 is `singlePic` %. */
  arrangeStyle?: number
  singlePicStyle?: number
  singlePic?: number
}

export interface StoreBlockSettings extends StoreSettings, Margins {
  /** How the goods of each are sorted: see `saleStatus`. */
  ruleSort?: number
  filterBar?: boolean
}

export interface SuspensionSettings {
  data?: Partial<LinkedPicture>
  /** 1: goes while the page is scrolled; 2: stays; 3: moves aside. */
  scrollStyle?: number
  /** 1: small. */
  iconSize?: number
  showClose?: boolean
}

export interface SwiperSettings extends Margins {
  list?: LinkedPicture[]
  /** 2: the neighbours are seen too, `imgGap` beside the picture. */
  style?: number
  imgGap?: Size
  imgRadius?: Size
  /** In seconds. */
  carouselInterval?: number
  carouselColor?: string
  carouselStyle?: 'solid' | 'line' | 'line2' | 'num'
  loupe?: boolean
}
/** An advert's pictures take the place of the list. */
export interface AdvertSettings extends SwiperSettings {
  adId?: Id
}

export interface Tab {
  title?: string
  subTitle?: string
  /** 2: a picture in the place of the title. */
  titleStyle?: number
  pic?: string
  modules?: CmsModule[]
}
export interface TabsSettings {
  tabs?: Tab[]
  /** 2: all groups below each other. */
  displayStyle?: number
  /** 1: the tabs share the page's width. */
  widthStyle?: number
  /** 2: centred. */
  textAlignStyle?: number
  /** 2: with lines between them. */
  breakStyle?: number
  showSubTitle?: boolean
  backgroundColor?: string
  titleColor?: string
  titleActiveColor?: string
  subTitleColor?: string
  subTitleActiveColor?: string
  /** 2: marked by `checkedStyleSetting`: 1 a line, 2 a smile, 3 a ring, 4 a ground. */
  checkedStyle?: number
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
  /** Weight, slant and line. */
  specialStyles?: string[]
  backgroundColor?: string
}

export type TitleStyle = 'bold' | 'italic' | 'underline'

export interface TitleSettings extends Omit<Margins, 'pageMargin'> {
  titleName?: string
  /** 1 plain; 2 between `splitStyle` 1 lines, 2 pictures. */
  style?: number
  splitStyle?: number
  /** One text may hold several. */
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
  /** 2: with the text `tip`. */
  jumpStyle?: number
  tip?: string
  showIcon?: boolean
  icon?: string
}

export interface VideoSettings extends Margins {
  video?: { url?: string }
  /** As older pages have it. */
  'video.url'?: string
  /** The picture before it plays. */
  imagsrc?: string
  /** 1: a square. */
  videoStyle?: number
  showAutoPlay?: boolean
  showProgressBar?: boolean
  radius?: Size
}
