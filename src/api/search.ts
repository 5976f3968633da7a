import { orNone } from '@/utils/or-none'
import { guidActivityPlatform } from '@/utils/platform'
import { getList, getRecord, getValue, postRecord } from './ask'
import type { Category } from './category'
import type { CmsLink, CmsStoreCard } from './cms'
import type { CmsPageType } from './codes/page'
import type { FoundStation } from './station'
import type { HermesInfo } from './groupon'
import type { hermesStatuses, HermesType } from './codes/promotion'
import type { MpPriceStock } from './price'
import type {
  adSpaces,
  adStyles,
  goodsSorts,
  groupSorts,
  historyTypes,
  hotLabels,
  hotWordLinks,
  rateFlags,
  recommendScenes,
  SearchPageType,
  storeSorts,
  suggestTypes,
} from './codes/search'
import type { CodeOf, Id } from './types'

/** A goods row; its price fields come later, from the price and stock query. */
export interface SearchGoods extends Partial<MpPriceStock> {
  /** The product's, or that of the variant which the words or the scanned code mean. */
  mpId: Id
  mpName?: string
  picUrl?: string
  price?: number
  storeName?: string
  storeLogoUrl?: string
  channelCode?: string
  /** How neighbours get it who buy it together: a `HermesType`. */
  communityGroupSubType?: number
  /** Pieces sold, and those sold for points. */
  volume4sale?: number
  pointVolume4sale?: number
  categoryId?: Id
  storeRate?: number
  /** Of a shop nearby: its delivery in minutes, and how many kilometres away it is. */
  distributionTime?: number
  distance?: number
  /** `goodRate` in percent. */
  commentInfo?: { commentNum: number; goodRate: number }
}

interface StoreRating {
  /** In stars, up to 5. */
  rate: number
  rateFlag: CodeOf<typeof rateFlags>
}

/** A store of the store search. */
export interface SearchStore extends Omit<CmsStoreCard, 'productList'> {
  address?: string
  isFavorite?: boolean | number
  storeServiceRate?: StoreRating
  storeLogisticsRate?: StoreRating
  storeProductRate?: StoreRating
  productList?: SearchGoods[]
}

/** A way to sort that the menu offers. */
export interface SortOption {
  /** Comes back as the `sortType` of the next search. */
  sortTypeCode: string
  /** One of the two will do. Stores in the blocks of pages show the second. */
  sortTypeShort?: string
  sortTypeDesc?: string
}

/** What the filter panel hands over. Lists are joined by ",", ranges are "100,500". */
export interface FilterParams {
  /** Codes of `distributionModes` and of `promotionTypeResult`, and ids of `brandResult`. */
  distributionCodes?: string
  promotionTypes?: string
  brandIds?: string
  /** Goods of any of these categories, or of those below them. In a store's list they are its own. */
  navCategoryIds?: Id
  /**
   * JSON: `{"attributeJson":[{"attributeId":…,"attrValueIds":[…]}]}`. Of a `productAttributeResultList` the values come as
   * their `code`, of a `salesAttributeResult` as their text, `value`. Without values an attribute doesn't filter.
   */
  shoppingGuideJson?: string
  priceRange?: string
  pointRange?: string

  /** For stores: one of `storeTypes`. */
  storeType?: string | null
  /** At least: "0.95" of the reviews are good, or so many stars. */
  positiveRateRange?: string | null
  storeFlagRange?: string | null
  /** At most: minutes, and kilometres. */
  distributionTime?: number | string | null
  distance?: number | string | null
}

export interface SearchQuery extends FilterParams {
  /** "*****" asks for all that is recommended. */
  keyword?: string
  pageNo?: number
  pageNum?: number
  pageSize?: number
  /** Of a shop nearby only what it delivers there is found. */
  longitude?: number
  latitude?: number
  areaCode?: Id
  /** Or what `sortByList` has offered. */
  sortType?: CodeOf<typeof goodsSorts>
  /** Whose history remembers the keyword: an id that this phone has drawn, or 0 for nobody's. */
  guid?: Id
  historyType?: CodeOf<typeof historyTypes>
  /** 1: only goods that are paid with points. */
  is_point_mp?: number
  channelCode?: string
  storeId?: Id
  /** Goods that take part in the promotion, by its `hermesId`, and in all `mustPromotionIds`, which are joined by ",". */
  promotionIds?: Id
  mustPromotionIds?: string
  /** 1: the promotion is a coupon, by its `hermesId`, too. */
  searchType?: number
  /** The scanned barcode. What is found is the variant on which it stands. */
  eanNos?: Id[]
  /** 1 with `eanNos`. */
  isSubProduct?: number
}

export interface StoreQuery extends SearchQuery {
  sortType?: CodeOf<typeof storeSorts>
  channelCodes?: string[]
  /** 1: each store brings some of its products. */
  showProduct?: number
  /** How these are sorted: as `ruleSort` of the block says. */
  productSortType?: CodeOf<typeof goodsSorts>
  /** In kilometres. By a `keyword` stores farther away are found, too. */
  radius?: number
  /** 2 beside a `keyword`. It is `pageSize` that counts the rows. */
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
  /** A store nearby that has what was looked for: its `productList` shows some of it. */
  o2oRecommendStore?: SearchStore
  /** Stands above the goods, if the first of them names no store. */
  recommendStore?: SearchStore
  /** Words that narrow the search. */
  hotwordsRecommended?: string[]
  /** What is offered when nothing was found: goods, the word that finds them, and other words. */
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
  /** The crop box, in 750ths of the picture's width. */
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
  /** Ids joined by ",", also those of a mall's store. Only the app of a single store names its own `mCategoryIds`. */
  navCategoryIds?: Id
  mCategoryIds?: Id
  is_point_mp: number
  areaCode?: Id
  latitude?: number
  longitude?: number
  sortType?: CodeOf<typeof goodsSorts>
  storeId?: Id
}

interface LowerCategoryQuery {
  /** As above. */
  navCategoryIds?: Id
  mCategoryIds?: Id
  /** Always 0. */
  preview: number
  /** `pointsMall`: only what has goods for points. */
  pageType?: CodeOf<typeof CmsPageType>
  /** The one store whose categories they are. */
  storeIds?: Id
}

interface AdQuery {
  space: CodeOf<typeof adSpaces>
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
  style?: CodeOf<typeof adStyles>
  adMaterialList?: {
    /** 1 a picture. */
    type: number
    material_content?: { picture?: AdPicture }
  }[]
}

interface HistoryQuery {
  count: number
  historyType: CodeOf<typeof historyTypes>
  guid: Id
  storeId?: Id
}

export interface HotWord {
  name: string
  linkType: CodeOf<typeof hotWordLinks>
  linkUrl?: string
}

export interface HotSearchItem {
  id: Id
  /** Its picture. */
  url?: string
  name?: string
  label?: CodeOf<typeof hotLabels> | string
  /** What `indexs` is. */
  type: CodeOf<typeof hotWordLinks>
  indexs: string
  /** How often it was looked for. */
  count: number
}

export interface HotSearchList {
  name?: string
  items?: HotSearchItem[]
}

interface RecommendQuery {
  sceneNo: CodeOf<typeof recommendScenes>
  pageNo: number
  pageSize: number
  is_point_mp?: number
  /** The product beside which they stand: its `mpId`. */
  merchantId?: Id
  areaCode?: Id
  /** The goods that they should go with: a single text of ids joined by ",". */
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
  /** None: those that run. */
  hermesStatus?: CodeOf<typeof hermesStatuses>
  historyType?: CodeOf<typeof historyTypes>
  sortType?: CodeOf<typeof groupSorts>
  /** `communityPickup` or `communityDelivery`. */
  subType?: CodeOf<typeof HermesType>
  /** The member's own, by its `selfStationId`: of what is picked up, only what can be picked up there. */
  stationId?: Id
}

interface StationQuery {
  longitude?: number
  latitude?: number
  /** In kilometres. */
  radius?: number
  /** The purchase whose goods are to be picked up there. */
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
/** By the id of each category that was asked for a page of its goods: `pageSize` counts for each. */
export const searchCategoryProduct = (data: CategoryGoodsQuery) =>
  postRecord<Record<string, SearchGoods[]>>('/search/frontapi/search/listByCategoryIds', data)
/** The stores that serve the place; with a `storeId` that one, wherever it is. */
export const storeList = (data: StoreQuery) => postRecord<StoreResult>('/search/frontapi/store/list', data)
/** The adverts of a place in the app. */
export const adSearch = (data: AdQuery) =>
  getRecord<{ adInfos?: AdInfo[] }>('/search/ad/search', { terminal: guidActivityPlatform, ...data })
export const historyList = (data: HistoryQuery) => getList<{ keyword: string }>('/search/frontapi/history/list', data)
/** Deletes all that the list could answer, whatever `count` says. */
export const historyDelete = (data: HistoryQuery) => getValue('/search/frontapi/history/delete', data)
/** The words that pass through the search bar. `types` is always `[0]`. */
export const hotWordList = (data: { count: number; types: number[] }) =>
  getRecord<{ searchHotWordList?: { keyword: string }[] }>('/search/frontapi/hotWord/list', data).then(orNone({}))
/** What others look for. */
export const searchHotWord = (data: { pageType: CodeOf<typeof SearchPageType> }) =>
  getList<HotWord>('/search/rest/searchHotWord', data)
/** The rankings of hot searches. */
export const hotGet = () => getList<HotSearchList>('/search/frontapi/hotRank/list', {})
/** What a word may become that is being typed. */
export const suggestList = (data: {
  keyword: string
  pageType?: CodeOf<typeof SearchPageType>
  suggestType?: CodeOf<typeof suggestTypes>
  storeId?: Id
}) => getList<{ keyword: string }>('/search/frontapi/suggest/list', data)
/** Goods that go with others. */
export const getRecommentMpList = (data: RecommendQuery) =>
  getRecord<{ dataList?: SearchGoods[]; totalCount: number }>('/search/frontapi/recommend/mp/list', data)
/** Each first-level category asked for, with all levels below it. */
export const getSearchSecondCategory = (data: LowerCategoryQuery) =>
  getRecord<Record<string, Category>>('/search/frontapi/searchCategory/list', data)
/** Promotions of community group buying. */
export const hermesList = (data: HermesQuery) =>
  postRecord<{ hermesInfoList?: HermesInfo[]; totalCount: number }>('/search/frontapi/hermes/list', data)
export const selfStationList = (data: StationQuery) =>
  postRecord<{ selfStationList?: FoundStation[]; totalCount?: number }>('/search/frontapi/selfStation/list', data)
