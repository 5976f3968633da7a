import type { CmsLink } from '@/api/cms'
import { linkTypes } from '@/api/codes/page'
import { iconPictureUrl, posterPictureUrl, type Poster } from '../pictures/picture-urls'
import { categories, type CouponOffer, type LiveRoom, type Product, type Store } from '../world'

/**
 * A block of a retailer-made page. `goods`, `stores`, `coupons` and `lives` return the rows of the block's list, which
 * the app loads by a separate request.
 */
export interface Block {
  templateCode: string
  templateVariable: Record<string, unknown>
  goods?: () => Product[]
  stores?: () => Store[]
  coupons?: () => CouponOffer[]
  lives?: () => LiveRoom[]
}

type Settings = Record<string, unknown>

export const makeBlock = (templateCode: string, templateVariable: Settings = {}): Block => ({
  templateCode,
  templateVariable,
})

/** Link to a page of the app. `label` is the name by which the retailer chooses the page, such as "签到". */
export const linkToPage = (label: string): CmsLink => ({ type: linkTypes.namedPage, data: label })
/** Link to a game in which members draw prizes, such as the lucky wheel. */
export const linkToPrizeGame = (page: string): CmsLink => ({ type: linkTypes.address, data: `/pages/activity/${page}` })
export const linkToDailyGame = (page: 'chicken' | 'orchard'): CmsLink => ({
  type: linkTypes.address,
  data: `/pages/${page}/game`,
})
export const linkToSearch = (keyword: string): CmsLink => ({ type: linkTypes.keyword, data: keyword })
export const linkToProduct = ({ id }: Product): CmsLink => ({ type: linkTypes.product, ref: [{ mpId: id }] })
/** Link to another retailer-made page. `type` is its `CmsPageType`: 2 and 12 are marketing pages, 8 is an article. */
export const linkToCmsPage = (type: 2 | 8 | 12, id: number): CmsLink => ({
  type: linkTypes.content,
  ref: [{ type, id }],
})

export function categoryByName(name: string) {
  const category = categories.find((category) => category.name === name)
  if (!category) throw new Error(`No category "${name}"`)
  return category
}
export const linkToCategory = (name: string): CmsLink => ({
  type: linkTypes.category,
  ref: [{ id: categoryByName(name).id }],
})

// Colours and blocks for the pages in `pages/`. Sizes are in rpx, except for the `checkedBorderRadius` of tabs, which
// is in px.

export const red = '#e00000'
/** Background of buttons that lead to a purchase. */
export const mainButtonBackground = 'linear-gradient(135deg, #f00, #ff774d)'
const sideMargin = 24

export interface LinkedPoster extends Poster {
  link?: CmsLink
}

const makeLinkedPicture = (poster: LinkedPoster, width: number, height: number) => ({
  imgSrc: posterPictureUrl({ width, height, ...poster }),
  link: poster.link,
})

export const titleBlock = (titleName: string, more?: CmsLink, settings: Settings = {}) =>
  makeBlock('title', {
    titleName,
    style: 1,
    textStyle: ['bold'],
    color: '#262626',
    fontSize: 34,
    align: 'left',
    marginTop: 24,
    marginBottom: 16,
    openJump: !!more,
    link: more,
    jumpStyle: 2,
    tip: '更多',
    ...settings,
  })

/** A centred heading with an icon on each side. */
export const centredTitleBlock = (titleName: string, color = '#262626', settings: Settings = {}) =>
  makeBlock('title', {
    titleName,
    style: 2,
    splitStyle: 2,
    leftIcon: iconPictureUrl('sparkles-2-fill', color),
    rightIcon: iconPictureUrl('sparkles-2-fill', color),
    textStyle: ['bold'],
    color,
    fontSize: 36,
    align: 'center',
    marginTop: 32,
    marginBottom: 20,
    ...settings,
  })

export const textBlock = (textContent: string, settings: Settings = {}) =>
  makeBlock('text', {
    textContent,
    fontColor: '#666666',
    fontSize: 28,
    alignment: 'left',
    specialStyles: ['normal', 'normal', 'none'],
    marginTop: 12,
    marginBottom: 12,
    ...settings,
  })

export const gapBlock = (gapNum: number, bgColor = '') => makeBlock('gap', { gapNum, bgColor, style: 1 })

export const carouselBlock = (posters: LinkedPoster[], settings: Settings = {}) =>
  makeBlock('swiper', {
    list: posters.map((poster) => makeLinkedPicture(poster, 702, 300)),
    marginTop: 16,
    marginBottom: 16,
    pageMargin: sideMargin,
    imgRadius: 20,
    carouselInterval: 4,
    carouselColor: '#ffffff',
    carouselStyle: 'line',
    style: 1,
    ...settings,
  })

/** Pictures below each other. With `style` 2, they are side by side. */
export const picturesBlock = (posters: LinkedPoster[], settings: Settings = {}) =>
  makeBlock('single-image', {
    style: 1,
    list: posters.map((poster, index) => ({ id: index + 1, ...makeLinkedPicture(poster, 702, 300) })),
    radius: 20,
    imgInterval: 16,
    marginTop: 16,
    marginBottom: 16,
    pageMargin: sideMargin,
    arrangeStyle: 1,
    ...settings,
  })

/** Width of each cell in a picture grid, as a share of the page's width, and height in rpx, by the grid's `style`. */
const pictureGridCells: Record<number, [number, number][]> = {
  1: [
    [1 / 2, 375],
    [1 / 2, 375],
  ],
  2: [
    [1 / 3, 250],
    [1 / 3, 250],
    [1 / 3, 250],
  ],
  3: [
    [1 / 4, 188],
    [1 / 4, 188],
    [1 / 4, 188],
    [1 / 4, 188],
  ],
  4: [
    [1 / 2, 188],
    [1 / 4, 188],
    [1 / 4, 188],
  ],
  5: [
    [1 / 2, 375],
    [1 / 2, 375],
    [1 / 2, 375],
    [1 / 2, 375],
  ],
  6: [
    [1 / 2, 750],
    [1 / 2, 375],
    [1 / 2, 375],
  ],
  7: [
    [1, 375],
    [1 / 2, 375],
    [1 / 2, 375],
  ],
  8: [
    [1 / 2, 750],
    [1 / 2, 375],
    [1 / 4, 375],
    [1 / 4, 375],
  ],
  9: [
    [1 / 2, 750],
    [1 / 4, 375],
    [1 / 4, 375],
    [1 / 2, 375],
  ],
}

/** A grid of pictures that fills a rectangle. If a cell has several pictures, they are shown in turn. */
export function pictureGridBlock(style: number, cells: (LinkedPoster | LinkedPoster[])[], settings: Settings = {}) {
  const [pageMargin, imgInterval] = [16, 8]
  const magicCubes = cells.map((posters, index) => {
    const [share, height] = pictureGridCells[style][index]
    const width = Math.round((750 - 2 * pageMargin) * share - 2 * imgInterval)
    return { imgList: [posters].flat().map((poster) => makeLinkedPicture(poster, width, height - 2 * imgInterval)) }
  })
  return makeBlock('magic-cube-image', { style, magicCubes, radius: 20, imgInterval, pageMargin, ...settings })
}

/** Icons with links, in two rows of five by default. A swipe shows further icons. */
export const iconGridBlock = (icons: { name: string; imgSrc: string; link: CmsLink }[], settings: Settings = {}) =>
  makeBlock('img-text-nav', {
    scollType: 1,
    list: Array.from({ length: Math.ceil(icons.length / 10) }, (_, page) => icons.slice(10 * page, 10 * page + 10)),
    row: 2,
    column: 5,
    imgSize: 88,
    radiusType: 20,
    fontSize: 24,
    color: '#262626',
    scollStyle: 'line',
    scollColor: red,
    bgStyle: 1,
    bgColor: '#ffffff',
    marginTop: 24,
    marginBottom: 20,
    pageMargin: sideMargin,
    ...settings,
  })

/**
 * A picture button that floats over the page once the shopper has scrolled down. While the page is moving, the button
 * disappears (`scrollStyle` 1), stays (2) or moves aside (3).
 */
export const floatingButtonBlock = (poster: { imgSrc: string; link: CmsLink }, scrollStyle: 1 | 2 | 3) =>
  makeBlock('suspension', { data: poster, iconSize: 2, showClose: true, scrollStyle })

/**
 * A countdown to the start or the end of an event. `copywriting` is the event's name. The app writes "距" before it and
 * "开始" or "结束" after it.
 */
export const countdownBlock = (copywriting: string, timeRange: string[], settings: Settings = {}) =>
  makeBlock('count-down', {
    timeRange,
    copywriting,
    dimensionStyle: 2,
    copywritingColor: '#262626',
    colonColor: red,
    cuteTextColor: '#ffffff',
    cuteBackgroundColor: '#e00000',
    backgroundStyle: 1,
    backgroundColor: 'transparent',
    marginTop: 16,
    marginBottom: 16,
    position: 'left',
    ...settings,
  })

/** Default look of product cards. Pages can replace single settings. */
export const goodsCardSettings = {
  goodsStyle: 1,
  goodsBorderRadius: 16,
  imgBorderRadius: 16,
  textStyle: 1,
  textSize: 28,
  textAlignStyle: 1,
  showName: true,
  showPrice: true,
  showLinePrice: true,
  showHermesLabel: true,
  showSellOut: true,
  showCorner: true,
  showBuyButton: true,
  buyButtonStyle: 'add-cart',
  buyButtonText: '购买',
  buyButtonColor: red,
}

type GoodsCode = 'goods' | 'goods-sort' | 'goods-recommend' | 'goods-setting'

const makeGoodsBlock = (rows: () => Product[], settings: Settings, code: GoodsCode): Block => ({
  ...makeBlock(code, { ...goodsCardSettings, marginBottom: 16, ...settings }),
  goods: rows,
})

export const goodsGridBlock = (
  lineNum: 1 | 2 | 3,
  rows: () => Product[],
  settings: Settings = {},
  code: GoodsCode = 'goods',
) => makeGoodsBlock(rows, { style: 1, lineNum, displayStyle: 1, ...settings }, code)
export const goodsWaterfallBlock = (rows: () => Product[], settings: Settings = {}) =>
  makeGoodsBlock(rows, { style: 1, lineNum: 2, displayStyle: 2, showBuyPoint: true, ...settings }, 'goods-recommend')
export const goodsRowsBlock = (rows: () => Product[], settings: Settings = {}, code: GoodsCode = 'goods') =>
  makeGoodsBlock(rows, { style: 2, showBuyPoint: true, showSalesNum: true, ...settings }, code)
export const goodsSidewaysBlock = (rows: () => Product[], settings: Settings = {}, code: GoodsCode = 'goods') =>
  makeGoodsBlock(rows, { style: 3, textSize: 24, showLinePrice: false, showBuyButton: false, ...settings }, code)

/**
 * Layout of a list of stores. 1: two per row, with goods; 2: two per row, with a signboard; 3: one per row, with goods;
 * 4: one per row, with delivery times; 5: one row that scrolls sideways.
 */
type StoreStyle = 1 | 2 | 3 | 4 | 5

const storeCardSettings = {
  textStyle: 2,
  textSize: 30,
  logoRadius: 16,
  shopRadius: 16,
  picRadius: 12,
  score: true,
  monthlySales: true,
  showHermesLabel: true,
  enterShop: true,
  showPrice: true,
  distributionTime: true,
  distance: true,
  startPrice: true,
  distributionPrice: true,
  marginBottom: 16,
}

export const storeListBlock = (style: StoreStyle, rows: () => Store[], settings: Settings = {}): Block => ({
  ...makeBlock('store', { ...storeCardSettings, style, ...settings }),
  stores: rows,
})
export const nearbyStoresBlock = (style: StoreStyle, settings: Settings = {}) =>
  makeBlock('store-recommend', { ...storeCardSettings, style, ruleSort: 5, ...settings })

/** Coupons, up to three per row. With `rowCouponNum` 0, they are in one row that scrolls sideways. */
export const couponsBlock = (
  rowCouponNum: 0 | 1 | 2 | 3,
  rows: () => CouponOffer[],
  settings: Settings = {},
): Block => ({
  ...makeBlock('coupon', {
    style: rowCouponNum ? 1 : 2,
    rowCouponNum,
    couponColor: '#d92b20',
    freightCouponColor: '#236df8',
    couponStyle: 1,
    marginBottom: 16,
    ...settings,
  }),
  coupons: rows,
})

export const liveRoomsBlock = (style: 1 | 2, rows: () => LiveRoom[], settings: Settings = {}): Block => ({
  ...makeBlock('live', {
    style,
    pageMargin: sideMargin,
    marginBottom: 16,
    borderRadius: 20,
    imgRadius: 0,
    liveStateStyle: 1,
    showZanNum: true,
    zanImgStyle: 1,
    ...settings,
  }),
  lives: rows,
})

export interface Tab {
  title: string
  subTitle?: string
  blocks: Block[]
}

/** Tabs with blocks of their own. With `displayStyle` 2, the blocks of all tabs are shown below each other. */
export const tabsBlock = (groups: Tab[], settings: Settings = {}) =>
  makeBlock('tabs', {
    tabs: groups.map(({ blocks, ...group }) => ({ ...group, titleStyle: 1, modules: blocks })),
    displayStyle: 1,
    widthStyle: 2,
    textAlignStyle: 2,
    breakStyle: 1,
    showSubTitle: groups.some(({ subTitle }) => subTitle),
    titleColor: '#262626',
    titleActiveColor: red,
    subTitleColor: '#999999',
    subTitleActiveColor: '#ffffff',
    checkedTitleValue: 32,
    checkedStyle: 2,
    checkedStyleSetting: 4,
    checkedStyleColor: red,
    checkedBorderRadius: 10,
    backgroundColor: '#f5f5f5',
    ...settings,
  })

/** The bar at the top of a page, with its title and the buttons for sharing and more. */
export const navBarBlock = (name: string, settings: Settings = {}) =>
  makeBlock('nav-bar', {
    style: 2,
    backgroundStyle: 1,
    backgroundColor: '#ffffff',
    contentColor: 1,
    showTitle: true,
    titleType: 1,
    title: name,
    titlePositon: 2,
    showRight: true,
    showShare2: true,
    showMore2: true,
    ...settings,
  })

export const searchBoxBlock = (settings: Settings = {}, code: 'search' | 'platform-search' = 'search') =>
  makeBlock(code, {
    searchWordsType: 2,
    searchWords: [{ label: '搜索商品' }],
    position: 1,
    frameType: 1,
    radiusType: 32,
    bgType: 1,
    bgColor: '#ffffff',
    strokeColor: '#f5f5f5',
    contentColor: 1,
    marginTop: 16,
    marginBottom: 16,
    marginLeft: sideMargin,
    marginRight: sideMargin,
    showScanIcon: true,
    scanIcon: iconPictureUrl('scan-line', '#999999'),
    ...settings,
  })

/** An entry of the bar at the bottom of a page. `pagePath` is the number of the page that the entry opens. */
export const bottomBarItem = (pagePath: number, text: string, icon: string) => ({
  pagePath,
  text,
  iconPath: iconPictureUrl(`${icon}-line`, '#666666'),
  selectedIconPath: iconPictureUrl(`${icon}-fill`, red),
})
export const bottomBarColours = { bgColor: '#ffffff', activeColor: red, color: '#666666' }
