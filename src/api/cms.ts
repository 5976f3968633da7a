import { getList, getRecord, getValue } from './ask'
import type { Coupon } from './coupon'
import type { LiveRoom } from './live'
import type { MpPriceStock, PointPrice } from './price'
import type { CmsPageType, linkTypes } from './codes/page'
import type { CodeOf, Id, Tag } from './types'

/** What a tap on a block leads to. */
export interface CmsLink {
  type: CodeOf<typeof linkTypes>
  data?: string
  ref?: { id?: Id; mpId?: Id; type?: Id }[]
  /** Of the page on which it stands: the points mall's links stay there. */
  pageType?: CodeOf<typeof CmsPageType>
}

export interface CmsModule {
  id: Id
  pageId: Id
  /** The kind of block. */
  templateCode: string
  /** The block's settings, as the retailer made them. */
  templateVariable: Record<string, any>
}

export interface CmsPage {
  moduleList?: CmsModule[]
  bgColor?: string
  /** Shows only without a `bgColor`. */
  bgImg?: string
}

export interface CmsPageQuery {
  type: CodeOf<typeof CmsPageType>
  cityCode?: Id
  storeId?: Id
  mpId?: Id
  detailAddress?: string
  /** One particular page, as links name it. `preview` 1 comes with it for every shopper: they get what is released. */
  id?: Id
  preview?: number
}

interface ModuleQuery {
  moduleId: Id
  /** From 1. */
  currentPage: number
  itemsPerPage: number
  storeId?: Id
}

export interface ModuleRows<T> {
  /** Missing when there are none. */
  listObj?: T[]
  totalPage?: number
}

/** A goods row; its price fields come later, from the price and stock query. */
export interface CmsModuleGoods extends Partial<MpPriceStock> {
  mpId: Id
  parentId?: Id
  mpName?: string
  /** The retailer's own name and picture win over the product's. */
  customName?: string
  customPic?: string
  picUrl?: string
  mpPicUrl?: string
  /** Corner marks, as `superscriptVO` in a product's record. */
  scripts?: { scriptIconUrl?: string; displayType: number }[]
  sellingPoints?: string[]
  /** The promotion in which its page opens it, if that isn't the best: its `hermesId`, `hermesType` and `hermesSubType`. */
  hermes?: Record<string, any>
  /** 1: it is taken off sale. */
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
  /** Of a shop nearby, as in `SearchGoods`: its delivery comes later, by `storeSearchInfoList`. */
  minPrice?: number | ''
  distributionPrice?: number | ''
  distributionTime?: number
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
  /** 1 franchise, 2 own, or its text. */
  storeType?: Id
  /** 0: closed now. */
  storeStatus?: number
  channelCode?: string
  storeRate?: number
  favoriteNum?: number
  monthSalesOrderNum?: number
  /** The store's age in years. */
  seniority?: number
  optionTagList?: Tag[]
  /** In minutes. */
  distributionTime?: number
  /** The same, as the search names it. */
  deliveryTime?: number
  /** How far away it is: metres with their unit ("350m"), or bare kilometres. */
  awayFrom?: string | number
  /** How far it delivers, in kilometres. */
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
  /** One picture. */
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
 * Nothing when the retailer has released no such page. A block that was never set up has no settings, and one whose code
 * isn't a text is none: nobody could draw it.
 */
export async function getReleasePage(data: CmsPageQuery) {
  const query = { terminal: 2, ...data }
  const reply = await getRecord<CmsPage>('/api/frontapi/cms/page/release/get', query)
  const page = reply.data
  if (page?.moduleList) page.moduleList = page.moduleList.filter(({ templateCode }) => typeof templateCode === 'string')
  for (const block of page?.moduleList ?? []) block.templateVariable ??= {}
  return reply
}

/** Blocks ask again by themselves. Without rows the answer may be nothing at all. */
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
/** Here a coupon's `id` is that of the offer, never of the member's own coupon. Without it `hermesId` counts. */
export const queryModuleCouponPage = (data: ModuleQuery) =>
  getRecord<ModuleRows<Coupon>>('/api/frontapi/cms/module/coupon/list', data)
export const queryModuleLivePage = (data: ModuleQuery) =>
  getRecord<ModuleRows<CmsLiveRoom>>('/api/frontapi/cms/module/live/list', data)
/** The setting of a mini-game, as `browsePlaces` tells it. */
export const getMoudleInfo = (data: { key: string }) => getValue<string>('/api/frontapi/cms/module/setting/get', data)

/** The category that has this code, with those below it. */
export const categoryList = (data: { categoryCode: string; platform?: number; terminal?: number }) =>
  getList<ArticleCategory>('/api/frontapi/cms/category/list', data)
/** Also what belongs to the categories below. */
export const articleList = (data: { page: number; limit: number; categoryId: Id; terminal: number }) =>
  getList<Article>('/api/frontapi/cms/article/list', data)
