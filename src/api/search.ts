import { withDefaults } from '@/utils/with-defaults'
import { guidActivityPlatform } from '@/utils/platform'
import { getList, getRecord, getValue, postRecord } from './requests'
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
  neighbourPurchaseSorts,
  searchHistoryTypes,
  hotLabels,
  hotWordLinks,
  storeRatingLevels,
  recommendScenes,
  SearchPageType,
  storeSorts,
  suggestTypes,
} from './codes/search'
import type { CodeOf, Id } from './types'

/**
 * A product in a list or in a search result. All price fields except `price` are added later, from the request for
 * price and stock.
 */
export interface SearchGoods extends Partial<MpPriceStock> {
  /**
   * Id of the product. If the search text or the scanned barcode belongs to a variant, this is the id of the variant.
   */
  mpId: Id
  mpName?: string
  picUrl?: string
  /** Price in yuan. Needed only after a search for a scanned barcode, which shows the prices in other stores. */
  price?: number
  storeName?: string
  storeLogoUrl?: string
  channelCode?: string
  /**
   * Kind of delivery if the product is in a neighbours' purchase: `HermesType.communityPickup` or
   * `HermesType.communityDelivery`.
   */
  communityGroupSubType?: number
  /** Number of pieces sold. */
  volume4sale?: number
  /** Number of pieces sold for points. */
  pointVolume4sale?: number
  /** Id of the product's first-level category. */
  categoryId?: Id
  storeRate?: number
  /** Delivery time in minutes. Only for stores nearby. */
  distributionTime?: number
  /** Distance of the store in kilometres. Only for stores nearby. */
  distance?: number
  /** Number of reviews, and share of good reviews in percent. */
  commentInfo?: { commentNum: number; goodRate: number }
}

interface StoreRating {
  /** Number of stars, up to 5. */
  rate: number
  rateFlag: CodeOf<typeof storeRatingLevels>
}

export interface SearchStore extends Omit<CmsStoreCard, 'productList'> {
  address?: string
  isFavorite?: boolean | number
  storeServiceRate?: StoreRating
  storeLogisticsRate?: StoreRating
  storeProductRate?: StoreRating
  productList?: SearchGoods[]
}

/** An entry in the menu for sorting. */
export interface SortOption {
  /** Code of the sort order. Sent back as `sortType` in the next search. */
  sortTypeCode: string
  /** Name of the sort order. Either `sortTypeShort` or `sortTypeDesc` is enough. */
  sortTypeShort?: string
  /** Name of the sort order. Lists of stores in retailer-made pages show this field. */
  sortTypeDesc?: string
}

/** Choices from the filter panel. Lists are joined by ",". Ranges are written like "100,500". */
export interface FilterParams {
  /** Codes of the chosen ways of delivery, from `distributionModes`, joined by ",". */
  distributionCodes?: string
  /** Codes of the chosen kinds of promotions, from `promotionTypeResult`, joined by ",". */
  promotionTypes?: string
  /** Ids of the chosen brands, from `brandResult`, joined by ",". */
  brandIds?: string
  /**
   * Ids of categories, joined by ",". Finds products in any of these categories or in the categories below them. In the
   * list of a store, these are the store's own categories.
   */
  navCategoryIds?: Id
  /**
   * Chosen attributes as JSON: `{"attributeJson":[{"attributeId":…,"attrValueIds":[…]}]}`.
   * Values from `productAttributeResultList` are sent as their `code`, values from `salesAttributeResult` as their text
   * (`value`). An attribute without values doesn't filter.
   */
  shoppingGuideJson?: string
  priceRange?: string
  pointRange?: string

  /** Type of store: one of `storeTypes`. Only for a search for stores. */
  storeType?: string | null
  /** Minimum share of good reviews, such as "0.95" for 95 %. */
  positiveRateRange?: string | null
  /** Minimum number of stars. */
  storeFlagRange?: string | null
  /** Longest delivery time in minutes. */
  distributionTime?: number | string | null
  /** Largest distance in kilometres. */
  distance?: number | string | null
}

export interface SearchQuery extends FilterParams {
  /** Search text. "*****" finds all products. */
  keyword?: string
  pageNo?: number
  pageNum?: number
  pageSize?: number
  /**
   * Longitude of the place for which the shopper buys. Products of stores nearby are found only if the store delivers
   * there.
   */
  longitude?: number
  /**
   * Latitude of the place for which the shopper buys. Products of stores nearby are found only if the store delivers
   * there.
   */
  latitude?: number
  areaCode?: Id
  /** Sort order: one of `goodsSorts`, or a `sortTypeCode` from `sortByList`. */
  sortType?: CodeOf<typeof goodsSorts>
  /**
   * Id of the search history to which the keyword is added. The phone has chosen this id at random. If 0 or missing,
   * the keyword isn't added to any history.
   */
  guid?: Id
  historyType?: CodeOf<typeof searchHistoryTypes>
  /** 1 finds only products that are sold for points. */
  is_point_mp?: number
  channelCode?: string
  storeId?: Id
  /** The `hermesId` of a promotion. Finds only products that take part in it. */
  promotionIds?: Id
  /** The `hermesId` of several promotions, joined by ",". Finds only products that take part in all of them. */
  mustPromotionIds?: string
  /** 1 if the promotion in `promotionIds` is a coupon. Coupons have a `hermesId`, too. */
  searchType?: number
  /** Scanned barcode. Finds the variant that has this barcode. */
  eanNos?: Id[]
  /** 1 if `eanNos` is set. */
  isSubProduct?: number
}

export interface StoreQuery extends SearchQuery {
  sortType?: CodeOf<typeof storeSorts>
  channelCodes?: string[]
  /** 1 if each store in the response should include some of its products. */
  showProduct?: number
  /**
   * Sort order of the products that `showProduct` adds to each store. Taken from `ruleSort` in the settings of the page
   * block.
   */
  productSortType?: CodeOf<typeof goodsSorts>
  /**
   * Largest distance of the stores in kilometres. A search with a `keyword` also finds stores that are further away.
   */
  radius?: number
  /** Set to 2 if there is a `keyword`. The service should ignore this field, since `pageSize` is the number of rows. */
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
  /** A store nearby that sells what was searched for. Its `productList` contains some of these products. */
  o2oRecommendStore?: SearchStore
  /** Store that is shown above the products, unless the first product names a store. */
  recommendStore?: SearchStore
  /** Words that narrow the search. */
  hotwordsRecommended?: string[]
  /**
   * Products that are offered if nothing was found. Must be empty otherwise, since the app shows these products in
   * place of those in `productList`.
   */
  zeroRecommendResult?: SearchGoods[]
  /** Search word that finds the products in `zeroRecommendResult`. */
  zeroRecommendWord?: string
  /** Other search words that are offered if nothing was found. */
  maybeInterestedKeywords?: string[]
  distributionModes?: { code: string; name: string }[]
  promotionTypeResult?: { code: Id; title: string }[]
  brandResult?: { id: Id; name: string }[]
  navCategoryTreeResult?: Category[]
  productAttributeResultList?: AttributeFacet[]
  /**
   * Options by which the products can be filtered, such as sizes. After a search for a scanned barcode, these are the
   * options of the scanned variant, which the page shows.
   */
  salesAttributeResult?: AttributeFacet[]
}

export interface StoreResult {
  dataList?: SearchStore[]
  /** 1 if there are more pages. */
  isHaveNext?: number
  sortByList?: SortOption[]
}

interface ImageSearchQuery {
  pageNo: number
  pageSize: number
  imgUrl: string
  /** Left edge of the searched part of the picture. Unit: 1/750 of the picture's width. */
  imgX: number
  /** Upper edge of the searched part of the picture. Unit: 1/750 of the picture's width. */
  imgY: number
  /** Width of the searched part of the picture. Unit: 1/750 of the picture's width. */
  imgWidth: number
  /** Height of the searched part of the picture. Unit: 1/750 of the picture's width. */
  imgHeight: number
  screenWidth: number
  screenHeight: number
  is_point_mp: number
}

interface CategoryGoodsQuery {
  pageNum: number
  pageSize: number
  /** Ids of categories, joined by ",". Used for the mall and for each of its stores. */
  navCategoryIds?: Id
  /** Ids of categories, joined by ",". Replaces `navCategoryIds` in the app of a single store. */
  mCategoryIds?: Id
  is_point_mp: number
  areaCode?: Id
  latitude?: number
  longitude?: number
  sortType?: CodeOf<typeof goodsSorts>
  storeId?: Id
}

interface LowerCategoryQuery {
  /** Ids of categories, joined by ",". Used for the mall and for each of its stores. */
  navCategoryIds?: Id
  /** Ids of categories, joined by ",". Replaces `navCategoryIds` in the app of a single store. */
  mCategoryIds?: Id
  /** The app always sends 0. */
  preview: number
  /**
   * Page that shows the categories. With `pointsMall`, the response has only categories with products that are sold for
   * points.
   */
  pageType?: CodeOf<typeof CmsPageType>
  /** Id of the store whose categories are requested. */
  storeIds?: Id
}

interface AdQuery {
  space: CodeOf<typeof adSpaces>
  /** Id of the advert: the `adId` of a block on a retailer-made page. */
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
    /** Type of the entry. 1 means a picture. `mAdvert` leaves out all other types. */
    type: number
    material_content?: { picture?: AdPicture }
  }[]
}

interface HistoryQuery {
  count: number
  historyType: CodeOf<typeof searchHistoryTypes>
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
  /** Url of the picture. */
  url?: string
  name?: string
  label?: CodeOf<typeof hotLabels> | string
  /** Whether `indexs` is a search word or a url. */
  type: CodeOf<typeof hotWordLinks>
  indexs: string
  /** Number of searches for this entry. */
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
  /** The `mpId` of the product beside which the recommendations are shown. */
  merchantId?: Id
  areaCode?: Id
  /** Products to which the recommendations should fit. The list contains a single text: the ids joined by ",". */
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
  /** State of the promotions. If missing, the response has the promotions that are on now. */
  hermesStatus?: CodeOf<typeof hermesStatuses>
  historyType?: CodeOf<typeof searchHistoryTypes>
  sortType?: CodeOf<typeof neighbourPurchaseSorts>
  /** Kind of delivery: `HermesType.communityPickup` or `HermesType.communityDelivery`. */
  subType?: CodeOf<typeof HermesType>
  /**
   * The `selfStationId` of the member's pickup station. Promotions with pickup are found only if their goods can be
   * picked up there.
   */
  stationId?: Id
}

interface StationQuery {
  longitude?: number
  latitude?: number
  /** Largest distance of the pickup stations in kilometres. */
  radius?: number
  /** Id of the promotion whose goods are picked up. Finds only stations that take part in it. */
  hermesId?: Id
  keyword?: string
  pageNo?: number
  pageSize?: number
}

/** Decodes a search text. Some pages pass it percent-encoded, others as it was typed. So "50%" must stay as it is. */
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
  }).then(withDefaults({}))
/** Returns products that look like a picture. */
export const searchImgList = (data: ImageSearchQuery) =>
  postRecord<{ productList?: SearchGoods[]; totalCount: number }>('/search/frontapi/searchImg/list', data)
/**
 * Returns a page of products for each requested category. The keys of the response are the ids of the categories.
 * `pageSize` is the number of products in each category.
 */
export const searchCategoryProduct = (data: CategoryGoodsQuery) =>
  postRecord<Record<string, SearchGoods[]>>('/search/frontapi/search/listByCategoryIds', data)
/**
 * Returns the stores that serve a place or, with `radius`, those near the place. With a `storeId`, returns this store,
 * wherever it is.
 */
export const storeList = (data: StoreQuery) => postRecord<StoreResult>('/search/frontapi/store/list', data)
/** Returns the adverts for a place in the app, such as the home page. */
export const adSearch = (data: AdQuery) =>
  getRecord<{ adInfos?: AdInfo[] }>('/search/ad/search', { terminal: guidActivityPlatform, ...data })
export const historyList = (data: HistoryQuery) => getList<{ keyword: string }>('/search/frontapi/history/list', data)
/** Deletes all entries that `historyList` could return, not only `count` of them. */
export const historyDelete = (data: HistoryQuery) => getValue('/search/frontapi/history/delete', data)
/** Returns the words that are shown one after the other in the search bar. `types` is always `[0]`. */
export const hotWordList = (data: { count: number; types: number[] }) =>
  getRecord<{ searchHotWordList?: { keyword: string }[] }>('/search/frontapi/hotWord/list', data).then(withDefaults({}))
/** Returns words that other shoppers search for. */
export const searchHotWord = (data: { pageType: CodeOf<typeof SearchPageType> }) =>
  getList<HotWord>('/search/rest/searchHotWord', data)
/** Returns the rankings of popular searches. */
export const hotGet = () => getList<HotSearchList>('/search/frontapi/hotRank/list', {})
/** Returns suggestions for a search text while the shopper is typing. */
export const suggestList = (data: {
  keyword: string
  pageType?: CodeOf<typeof SearchPageType>
  suggestType?: CodeOf<typeof suggestTypes>
  storeId?: Id
}) => getList<{ keyword: string }>('/search/frontapi/suggest/list', data)
/** Returns the recommended products for a place in the app, such as the cart. */
export const getRecommentMpList = (data: RecommendQuery) =>
  getRecord<{ dataList?: SearchGoods[]; totalCount: number }>('/search/frontapi/recommend/mp/list', data)
/**
 * Returns the requested first-level categories, each with all levels below it. The keys of the response are the ids of
 * the categories.
 */
export const getSearchSecondCategory = (data: LowerCategoryQuery) =>
  getRecord<Record<string, Category>>('/search/frontapi/searchCategory/list', data)
/** Returns neighbours' purchases. */
export const hermesList = (data: HermesQuery) =>
  postRecord<{ hermesInfoList?: HermesInfo[]; totalCount: number }>('/search/frontapi/hermes/list', data)
export const selfStationList = (data: StationQuery) =>
  postRecord<{ selfStationList?: FoundStation[]; totalCount?: number }>('/search/frontapi/selfStation/list', data)
