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
  /** Direction from which the next notice slides in. 1 is from below, any other value from the right. */
  direction?: number
  /** Kind of background. 2 shows `backgroundImage`, any other value shows `backgroundColor`. */
  backgroundStyle?: number
  backgroundColor?: string
  backgroundImage?: string
  /** Kind of border. 2 is solid, 3 is dashed. With any other value, there is no border. */
  borderStyle?: number
  borderColor?: string
  borderRadius?: Size
  fontColor?: string
}

export interface CountDownSettings extends Margins {
  /** Start and end of the event, in the server's time. */
  timeRange?: (string | undefined)[]
  /** Format of the time. 1 shows the number of days, too. */
  dimensionStyle?: number
  /** Whether `copywriting` is shown. Missing means yes. */
  showText?: boolean
  copywriting?: string
  position?: 'left' | 'center' | 'right'
  /** Kind of background. 1 shows `backgroundColor`, any other value shows `imgSrc`. */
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
  /** Look of the space. 2 draws a line across it. */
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
  /** Decoration on both sides of the title. 1 shows lines, 2 shows `leftIcon` and `rightIcon`. */
  splitStyle?: number
  leftIcon?: string
  rightIcon?: string
}
export interface GoodsSubjectSettings extends GoodsSettings, Margins {
  /** Picture that links to a special subject. It is shown only if `type` is 3. */
  specialSubjectImg?: string
  /** Place of `specialSubjectImg`. 2 is behind the goods, any other value above them. */
  specialSubjectImgStyle?: number
  specialSubjectImgMargin?: Size
  specialSubjectLink?: CmsLink
  /** Card behind the goods. 2 shows a white card, any other value none. */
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
  /** Number of entries side by side. Missing means 5. */
  column?: number
  /**
   * Arrangement of the entries. 1 means pages that the shopper turns, 2 means one strip that scrolls sideways. With any
   * other value, the block is empty.
   */
  scollType?: number
  scollStyle?: 'solid' | 'line' | 'line2'
  scollColor?: string
  radiusType?: Size
  /** Kind of background. 1 shows `bgColor`, any other value shows `bgImg`. */
  bgStyle?: number
  bgColor?: string
  bgImg?: string
  color?: string
  fontSize?: number
  imgSize?: number
}

/**
 * Cell of a picture grid. Its position and size, in rpx, apply only if the retailer has drawn the grid freely. See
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
   * Layout of the grid. 1 to 9 are the `layouts` in `exampleTemplateMagicCubeImage`. Any other value means that the
   * retailer has drawn the grid freely.
   */
  style?: number
  magicCubes?: CubeCell[]
  imgInterval?: Size
  radius?: Size
}

/** Words that are shown in turn in a search box. */
interface SearchWords {
  /** Source of the words. 2 shows popular search words from the server, any other value shows `searchWords`. */
  searchWordsType?: number
  searchWords?: { label: string }[]
}
export interface NavBarSettings extends NavbarSettings, SearchWords {
  /**
   * Content of the bar. 1 means a search box and, with `showTitle`, a title before it. Any other value means a title
   * without a search box.
   */
  style?: number
  /** Look of the search box, with the same values as `frameType` in `SearchSettings`. */
  searchMode?: number
  /** Corner radius of the search box, like `radiusType` in `SearchSettings`. */
  searchBorderRadius?: Size
  /** Place of the search words, with the same values as `position` in `SearchSettings`. */
  searchWordsPosition?: number
  strokeColor?: string
  showRight?: boolean
  showCart?: boolean
  showShare?: boolean
  showMore?: boolean
  // These buttons are shown only if the bar has no search box:
  showCart2?: boolean
  showShare2?: boolean
  showMore2?: boolean
}

export interface SearchSettings extends Omit<Margins, 'pageMargin'>, SearchWords {
  marginLeft?: Size
  marginRight?: Size
  /** Kind of background. 1 shows `bgColor`, any other value shows `bgIcon`. */
  bgType?: number
  bgColor?: string
  bgIcon?: string
  /**
   * Colours of the search box. With 1, `bgColor` fills the box, and `strokeColor` is its border. With any other value,
   * `strokeColor` fills the box, and `bgColor` is its border.
   */
  frameType?: number
  strokeColor?: string
  radiusType?: Size
  /** Colour of text and icons. 2 is white. */
  contentColor?: number
  /** Place of the search words. 2 centres them. */
  position?: number
  showPhotographIcon?: boolean
  photographIcon?: string
  showScanIcon?: boolean
  scanIcon?: string
  showRight?: boolean
  rightIcon?: { img?: string; link?: CmsLink }
}

export interface SingleImageSettings extends Margins {
  /** Arrangement of the pictures. 1 is one below the other, 2 is side by side. */
  style?: number
  list?: LinkedPicture[]
  imgInterval?: Size
  radius?: Size
  /**
   * Width of pictures that are side by side. 1 gives each an equal share of the row. With any other value,
   * `singlePicStyle` sets the width.
   */
  arrangeStyle?: number
  /** Width of each picture. 1 to 4 mean 50, 40, 25 or 20 % of the row. 5 means the width in `singlePic`. */
  singlePicStyle?: number
  /** Width of each picture in percent of the row. */
  singlePic?: number
}

export interface StoreBlockSettings extends StoreSettings, Margins {
  /** Sort order of each store's goods, as a key of `saleStatus`. Used only in blocks of recommended stores. */
  ruleSort?: number
  filterBar?: boolean
}

export interface SuspensionSettings {
  data?: Partial<LinkedPicture>
  /**
   * Reaction of the floating picture while the shopper scrolls. 1 hides it until the page rests, 2 leaves it in place,
   * 3 moves it aside until the page rests. With any other value, the picture is never shown.
   */
  scrollStyle?: number
  /** Size of the floating picture. 1 is small. */
  iconSize?: number
  showClose?: boolean
}

export interface SwiperSettings extends Margins {
  list?: LinkedPicture[]
  /** Look of the carousel. 2 also shows a part of the previous and the next picture. */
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
  /** Kind of title. 2 shows `pic` instead of the text in `title`. */
  titleStyle?: number
  pic?: string
  modules?: CmsModule[]
}
export interface TabsSettings {
  tabs?: Tab[]
  /**
   * Groups of blocks that are shown. 2 shows all groups, one below the other. Any other value shows only the group of
   * the chosen tab.
   */
  displayStyle?: number
  /** Width of the tabs. 1 makes each tab 200 rpx wide. With any other value, the tabs share the width of the page. */
  widthStyle?: number
  /** Position of the texts in the tabs. 2 is centred, any other value is on the left. */
  textAlignStyle?: number
  /** Look of the row with the tabs. 2 draws lines between the tabs. */
  breakStyle?: number
  showSubTitle?: boolean
  backgroundColor?: string
  titleColor?: string
  titleActiveColor?: string
  subTitleColor?: string
  subTitleActiveColor?: string
  /** Whether the chosen tab has a mark. 2 means yes, and `checkedStyleSetting` says which mark. */
  checkedStyle?: number
  /** Mark of the chosen tab. 1 is a line, 2 a smile, 3 a ring and 4 a background. */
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
  /** Kind of title. 1 is plain, 2 has a decoration on both sides. */
  style?: number
  /** Decoration of the title if `style` is 2. 1 shows lines, 2 shows `leftIcon` and `rightIcon`. */
  splitStyle?: number
  /** Styles of the text, as a list or in a single string, such as "bold,italic". */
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
  /** Look of the link beside the title. 2 shows the text `tip`, but only if the title is plain. */
  jumpStyle?: number
  tip?: string
  showIcon?: boolean
  icon?: string
}

export interface VideoSettings extends Margins {
  video?: { url?: string }
  /** Url of the video in older pages, which have no `video`. */
  'video.url'?: string
  /** Picture that is shown until the video plays. */
  imagsrc?: string
  /** Shape of the video. With 1, it is about as high as it is wide. With any other value, it keeps its proportions. */
  videoStyle?: number
  showAutoPlay?: boolean
  showProgressBar?: boolean
  radius?: Size
}
