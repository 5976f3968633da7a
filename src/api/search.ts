import { orNone } from '@/utils/or-none'
import { guidActivityPlatform } from '@/utils/platform'
import type { RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { getList, getRecord, getValue, postRecord } from './ask'
import type { Category } from './category'
import type { CmsLink, CmsStoreCard } from './cms'
import type { FoundStation } from './station'
import type { HermesInfo } from './groupon'
import type { MpPriceStock } from './price'
import type { Id } from './types'

/** A goods row; its price fields come later, from the price and stock query. */
export interface SearchGoods extends Partial<MpPriceStock> {
  mpId: Id
  mpName?: string
  picUrl?: string
  price?: number
  storeName?: string
  storeLogoUrl?: string
  channelCode?: string
  communityGroupSubType?: number
  volume4sale?: number
  pointVolume4sale?: number
  categoryId?: Id
  storeRate?: number
  /** Of a shop nearby: its delivery in minutes, and how many kilometres away it is. */
  distributionTime?: number
  distance?: number
  commentInfo?: { commentNum: number; goodRate: number }
}

interface StoreRating {
  rate: number
  /** 0 low, 1 middling, 2 high. */
  rateFlag: number
}

/** A store of the store search. */
export interface SearchStore extends Omit<CmsStoreCard, 'productList'> {
  address?: string
  /** In metres. */
  distance?: number
  isFavorite?: boolean | number
  storeServiceRate?: StoreRating
  storeLogisticsRate?: StoreRating
  storeProductRate?: StoreRating
  productList?: SearchGoods[]
}

export interface SortOption {
  sortTypeCode: string
  sortTypeShort?: string
  sortTypeDesc?: string
}

export interface SearchQuery {
  keyword?: string
  pageNo?: number
  pageNum?: number
  pageSize?: number
  longitude?: number
  latitude?: number
  areaCode?: Id
  sortType?: string
  /** The device id. */
  guid?: Id
  historyType?: number
  /** 1: goods that are paid with points. */
  is_point_mp?: number
  channelCode?: string
  storeId?: Id
  promotionIds?: Id
  searchType?: number
  /** Joined by ",", as are the other lists of a filter. */
  navCategoryIds?: Id
  mpIds?: Id[]
  /** The filter's choices. */
  [field: string]: unknown
}

export interface StoreQuery extends SearchQuery {
  channelCodes?: string[]
  /** 1: each store brings some of its products. */
  showProduct?: number
  productSortType?: string
  radius?: number
  limit?: number
}

export interface AttributeFacet {
  id: Id
  name: string
  attributeValues?: { code: Id; value: string }[]
}

export interface SearchResult {
  productList?: SearchGoods[]
  totalCount: number
  sortByList?: SortOption[]
  o2oRecommendStore?: SearchStore
  recommendStore?: SearchStore
  hotwordsRecommended?: string[]
  /** What is offered when nothing was found. */
  zeroRecommendResult?: SearchGoods[]
  zeroRecommendWord?: string
  maybeInterestedKeywords?: string[]
  distributionModes?: { code: string; name: string }[]
  promotionTypeResult?: { code: Id; title: string }[]
  brandResult?: { id: Id; name: string }[]
  navCategoryTreeResult?: Category[]
  productAttributeResultList?: AttributeFacet[]
  salesAttributeResult?: AttributeFacet[]
}

export interface StoreResult {
  dataList?: SearchStore[]
  /** 1 while more pages follow. */
  isHaveNext?: number
  sortByList?: SortOption[]
}

interface ImageSearchQuery {
  pageNo: number
  pageSize: number
  imgUrl: string
  /** The crop box in rpx. */
  imgX: number
  imgY: number
  imgWidth: number
  imgHeight: number
  screenWidth: number
  screenHeight: number
  is_point_mp: number
}

interface CategoryGoodsQuery {
  pageNum: number
  pageSize: number
  /** Ids joined by ",": the platform's, or those of the single store. */
  navCategoryIds?: Id
  mCategoryIds?: Id
  is_point_mp: number
  areaCode?: Id
  latitude?: number
  longitude?: number
  /** "13", "14" by price, "15" by sales. */
  sortType?: string
  storeId?: Id
}

interface LowerCategoryQuery {
  navCategoryIds?: Id
  mCategoryIds?: Id
  preview: number
  /** 3: only what has goods for points. */
  pageType?: number
  storeIds?: Id
}

interface AdQuery {
  /** The advert's place in the app. */
  space: number
  /** The `adId` of a CMS block. */
  id?: Id
  putCityCode?: Id
  categoryId?: Id
}

export interface AdPicture {
  img?: string
  link?: CmsLink
}

export interface AdInfo {
  /** 501 a high banner, 502 a low one. */
  style?: number
  adMaterialList?: {
    /** 1 a picture. */
    type: number
    material_content?: { picture?: AdPicture }
  }[]
}

interface HistoryQuery {
  count: number
  historyType: number
  guid: Id
  storeId?: Id
}

export interface HotWord {
  name: string
  /** 1 a search word, 2 a link. */
  linkType: number
  linkUrl?: string
}

export interface HotSearchItem {
  id: Id
  url?: string
  name?: string
  /** 1 hot, 2 new. */
  label?: Id
  /** 1: `indexs` is a keyword, 2: an address. */
  type: number
  indexs: string
  count: number
}

export interface HotSearchList {
  name?: string
  items?: HotSearchItem[]
}

interface RecommendQuery {
  sceneNo: Id
  pageNo: number
  pageSize: number
  is_point_mp?: number
  merchantId?: Id
  areaCode?: Id
  mpIds?: Id[]
}

export interface HermesQuery {
  pageNum: number
  pageSize: number
  keyword?: string
  guid?: Id
  longitude?: number
  latitude?: number
  areaCode?: Id
  hermesStatus?: Id
  historyType?: number
  sortType?: Id
  subType?: number
  stationId?: Id
}

interface StationQuery {
  longitude?: number
  latitude?: number
  radius?: number
  hermesId?: Id
  keyword?: string
  pageNo?: number
  pageSize?: number
}

/** Pages hand keywords over percent-encoded or as typed: "50%" is a keyword too. */
function decodeKeyword(keyword: string) {
  return keyword.replace(/(?:%[\da-f]{2})+/gi, (escapes) => {
    try {
      return decodeURIComponent(escapes)
    } catch {
      return escapes
    }
  })
}

export const searchList = (data: SearchQuery) =>
  getRecord<SearchResult>('/search/frontapi/search/list', {
    ...data,
    pageNum: data.pageNo || data.pageNum,
    keyword: decodeKeyword(data.keyword ?? ''),
  }).then(orNone({}))
/** Goods that look like a picture. */
export const searchImgList = (data: ImageSearchQuery) =>
  postRecord<{ productList?: SearchGoods[]; totalCount: number }>('/search/frontapi/searchImg/list', data)
/** Goods by the category id asked for. */
export const searchCategoryProduct = (data: CategoryGoodsQuery) =>
  postRecord<Record<string, SearchGoods[]>>('/search/frontapi/search/listByCategoryIds', data)
export const storeList = (data: StoreQuery, options: RequestOptions = {}) =>
  postRecord<StoreResult>('/search/frontapi/store/list', data, options)
/** The adverts of a place in the app. */
export const adSearch = (data: AdQuery) =>
  getRecord<{ adInfos?: AdInfo[] }>('/search/ad/search', { terminal: guidActivityPlatform, ...data }, quietly)
export const historyList = (data: HistoryQuery) =>
  getList<{ keyword: string }>('/search/frontapi/history/list', data, quietly)
export const historyDelete = (data: HistoryQuery) => getValue('/search/frontapi/history/delete', data)
export const hotWordList = (data: { count: number; types: number[] }) =>
  getRecord<{ searchHotWordList?: { keyword: string }[] }>('/search/frontapi/hotWord/list', data, quietly).then(
    orNone({}),
  )
export const searchHotWord = (data: { pageType: number }) =>
  getList<HotWord>('/search/rest/searchHotWord', data, quietly)
/** The rankings of hot searches. */
export const hotGet = () => getList<HotSearchList>('/search/frontapi/hotRank/list', {}, quietly)
export const suggestList = (data: { keyword: string; pageType?: number; suggestType?: number; storeId?: Id }) =>
  getList<{ keyword: string }>('/search/frontapi/suggest/list', data, quietly)
/** Goods that go with others. */
export const getRecommentMpList = (data: RecommendQuery) =>
  getRecord<{ dataList?: SearchGoods[]; totalCount: number }>('/search/frontapi/recommend/mp/list', data, quietly)
/** Each first-level category asked for, with its children. */
export const getSearchSecondCategory = (data: LowerCategoryQuery, options: RequestOptions = {}) =>
  getRecord<Record<string, Category>>('/search/frontapi/searchCategory/list', data, options)
/** Promotions of community group buying. */
export const hermesList = (data: HermesQuery) =>
  postRecord<{ hermesInfoList?: HermesInfo[]; totalCount: number }>('/search/frontapi/hermes/list', data)
export const selfStationList = (data: StationQuery) =>
  postRecord<{ selfStationList?: FoundStation[]; totalCount?: number }>('/search/frontapi/selfStation/list', data)
