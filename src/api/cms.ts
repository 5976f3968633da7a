import { getList, getRecord, getValue } from './requests'
import type { Coupon } from './coupon'
import type { LiveRoom } from './live'
import type { MpPriceStock, PointPrice } from './price'
import type { CmsPageType, linkTypes } from './codes/page'
import type { CodeOf, Id, Tag } from './types'

/** Target that opens when a block of a retailer-made page is tapped. */
export interface CmsLink {
  type: CodeOf<typeof linkTypes>
  data?: string
  ref?: { id?: Id; mpId?: Id; type?: Id }[]
  /** Type of the page that contains the link. Links of the points mall open pages of the points mall. */
  pageType?: CodeOf<typeof CmsPageType>
}

export interface CmsModule {
  id: Id
  pageId: Id
  /** Code for the kind of block. Each kind has its own component. */
  templateCode: string
  /** Settings of the block, as the retailer has made them. */
  templateVariable: Record<string, any>
}

export interface CmsPage {
  moduleList?: CmsModule[]
  bgColor?: string
  /** Background picture. Shown only if there is no `bgColor`. */
  bgImg?: string
}

export interface CmsPageQuery {
  type: CodeOf<typeof CmsPageType>
  cityCode?: Id
  storeId?: Id
  mpId?: Id
  detailAddress?: string
  /** Id of the requested page, such as the target of a link. */
  id?: Id
  /** 1 in every request with an `id`. In spite of this field's name, the service returns only released pages. */
  preview?: number
}

interface ModuleQuery {
  moduleId: Id
  /** Number of the list's page, starting from 1. */
  currentPage: number
  itemsPerPage: number
  storeId?: Id
}

export interface ModuleRows<T> {
  /** Rows on this page of the list. May be missing if there are none. */
  listObj?: T[]
  totalPage?: number
}

/** Goods in a block. The app requests their prices and stock separately. */
export interface CmsModuleGoods extends Partial<MpPriceStock> {
  mpId: Id
  parentId?: Id
  mpName?: string
  /** Name that the retailer has chosen for this block. It replaces the product's own name. */
  customName?: string
  /** Picture that the retailer has chosen for this block. It replaces the product's own picture. */
  customPic?: string
  picUrl?: string
  mpPicUrl?: string
  /** Marks in a corner of the picture. A product's own record calls them `superscriptVO`. */
  scripts?: { scriptIconUrl?: string; displayType: number }[]
  sellingPoints?: string[]
  /**
   * Promotion with which the product's page opens: `hermesId`, `hermesType` and `hermesSubType`. If missing, the page
   * shows the best promotion.
   */
  hermes?: Record<string, any>
  /** 1 if the product is no longer on sale. */
  mpStatus?: number
  typeOfProduct?: number
  volume4sale?: number
  pointVolume4sale?: number
  pointPriceVO?: PointPrice | null
  commentInfo?: { commentNum: number; goodRate: number }
  storeName?: string
  storeLogoUrl?: string
  storeRate?: number
  merchantName?: string
  storeType?: Id
  storeTypeStr?: string
  channelCode?: string
  /**
   * Minimum order amount for delivery from a nearby store, in yuan. In a search, the app requests it later, by
   * `storeSearchInfoList`. In a response to `queryModuleProduct`, a missing amount is 0.
   */
  minPrice?: number | ''
  /**
   * Delivery fee of a nearby store, in yuan. In a search, the app requests it later, by `storeSearchInfoList`. In a
   * response to `queryModuleProduct`, a missing fee is 0.
   */
  distributionPrice?: number | ''
  /** Delivery time of a nearby store, in minutes. */
  distributionTime?: number
  /** Distance to a nearby store, in kilometres. */
  distance?: number
}

export interface CmsStoreProduct extends Partial<MpPriceStock> {
  mpId: Id
  mpName?: string
  picUrl?: string
}

export interface CmsStoreCard {
  storeId: Id
  storeName?: string
  logoUrl?: string
  /**
   * Kind of store: 1 for a franchise, 2 for a store of the retailer's own. Can also be a text, which is shown as it is.
   */
  storeType?: Id
  /** 0 if the store is closed now. */
  storeStatus?: number
  channelCode?: string
  storeRate?: number
  favoriteNum?: number
  monthSalesOrderNum?: number
  /** Age of the store in years. */
  seniority?: number
  optionTagList?: Tag[]
  /** Delivery time in minutes. */
  distributionTime?: number
  /** Delivery time in minutes. The search uses this name instead of `distributionTime`. */
  deliveryTime?: number
  /** Distance to the store: a text with a unit, such as "350m", or a number of kilometres. */
  awayFrom?: string | number
  /** Largest distance for deliveries, in kilometres. */
  areaRange?: number
  minPrice?: number | ''
  distributionPrice?: number | ''
  distributionPriceType?: number
  signboardPic?: string
  productList?: CmsStoreProduct[]
}

export interface CmsLiveRoom extends Pick<LiveRoom, 'id' | 'status' | 'coverImg' | 'watchNum'> {
  title?: string
  giveLikeNum?: number
  expectStartTime?: string
  products?: { pictureUrl?: string }[]
}

export interface ModuleGoodsRows extends ModuleRows<CmsModuleGoods> {
  total?: number
  navCategoryList?: { categoryId: Id; categoryName?: string }[]
}

export interface ArticleCategory {
  id: Id
  categoryCode: string
  categoryName?: string
  /** Url of a single picture. */
  images?: string
  children?: ArticleCategory[]
}

export interface Article {
  id: Id
  name?: string
  coverImage?: string
  description?: string
}

/**
 * Returns a page that the retailer has designed, or null if no such page is released. Blocks without settings get empty
 * ones. Blocks whose `templateCode` isn't a text are removed, since the app can't show them.
 */
export async function getReleasePage(data: CmsPageQuery) {
  const query = { terminal: 2, ...data }
  const response = await getRecord<CmsPage>('/api/frontapi/cms/page/release/get', query)
  const page = response.data
  if (page?.moduleList) page.moduleList = page.moduleList.filter(({ templateCode }) => typeof templateCode === 'string')
  for (const block of page?.moduleList ?? []) block.templateVariable ??= {}
  return response
}

/** Returns one page of a block's goods, or null if there are none. */
export const queryModuleProduct = (
  data: ModuleQuery & {
    pageType: CodeOf<typeof CmsPageType>
    areaCode?: Id
    longitude?: number
    latitude?: number
    categoryId?: Id
  },
) => getRecord<ModuleGoodsRows>('/api/frontapi/cms/module/product/list', data)
export const queryModuleStorePage = (data: ModuleQuery & { longitude?: number; latitude?: number }) =>
  getRecord<ModuleRows<CmsStoreCard>>('/api/frontapi/cms/module/store/list', data)
/**
 * Returns the coupons of a block. The `id` of each coupon identifies the offer, never the member's own coupon. If there
 * is no `id`, the app uses `hermesId`.
 */
export const queryModuleCouponPage = (data: ModuleQuery) =>
  getRecord<ModuleRows<Coupon>>('/api/frontapi/cms/module/coupon/list', data)
export const queryModuleLivePage = (data: ModuleQuery) =>
  getRecord<ModuleRows<CmsLiveRoom>>('/api/frontapi/cms/module/live/list', data)
/**
 * Returns the setting of a mini-game as text, in the format of `browseTaskPages` in `src/api/game.ts`. Also starts the
 * time for which the member has to stay on the page that the setting names.
 */
export const getMoudleInfo = (data: { key: string }) => getValue<string>('/api/frontapi/cms/module/setting/get', data)

/** Returns the article category with this code, and the categories below it. */
export const categoryList = (data: { categoryCode: string; platform?: number; terminal?: number }) =>
  getList<ArticleCategory>('/api/frontapi/cms/category/list', data)
/** Returns the articles of a category, including those of the categories below it. */
export const articleList = (data: { page: number; limit: number; categoryId: Id; terminal: number }) =>
  getList<Article>('/api/frontapi/cms/article/list', data)
