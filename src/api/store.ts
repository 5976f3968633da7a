import type { logUnlessRefused } from '@/utils/failures'
import { minRequest } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry } from '@/utils/sending'
import { getList, getOwnRecord, getRecord, rememberOwnRecord, postRecord } from './requests'
import type { SearchStore } from './search'
import type { CodeOf, Id, ItemPaging, Tag } from './types'

export const storeTypes = { franchise: 1, own: 2 } as const
/**
 * Whether delivery costs the `distributionPrice` or is free. If this code is missing, most cards of stores show "--" in
 * place of the fee.
 */
export const distributionPriceTypes = { paid: 1, free: 2 } as const

/** Personal shop assistant of a member. All fields are empty if the member has none. */
export interface StoreGuide {
  /** Same id as `storeId`. */
  id?: Id
  /** Id of the store. If missing, the page shows no store. */
  storeId?: Id
  storeName?: string
  /** Logo of the store. Either `logoUrl` or `storeLogoUrl` is enough. */
  logoUrl?: string
  /** Logo of the store. Either `logoUrl` or `storeLogoUrl` is enough. */
  storeLogoUrl?: string
  /** Phone number of the store. Either `contactMobileNo` or `storePhone` is enough. */
  contactMobileNo?: string
  /** Phone number of the store. Either `contactMobileNo` or `storePhone` is enough. */
  storePhone?: string
  guideId?: Id
  guideName?: string
  guidePhone?: string
  headPicUrl?: string
  cityName?: string
}

interface StoreGuideChoice {
  /** Region code of the store. 0 if the member hasn't picked the store from the list. */
  boundStoreCode: Id
  boundStoreId: Id
  boundStoreName: string
  uEmployeeId: Id
}

export interface StoreEmployee {
  id: Id
  identityCardName?: string
  headPicUrl?: string
}

export interface StoreRow {
  id: Id
  storeName?: string
  /** Name of the store's district. */
  regionName?: string
  regionCode: Id
  logoUrl?: string
  contactMobileNo?: string
}

type RateFlag = '高' | '中' | '低'

export interface StoreDetail {
  storeId: Id
  /** Same id as `storeId`. Some pages open and follow the store by this field. */
  orgId: Id
  storeName?: string
  storeType?: CodeOf<typeof storeTypes> | string
  logoUrl?: string
  signboardPic?: string
  shortDesc?: string
  announcement?: string
  rate?: number
  monthSalesOrderNum?: number
  brandNameList?: string[]
  favoriteNum?: number
  isFavorite?: boolean | number
  storeServiceRate?: number
  storeLogisticsRate?: number
  storeProductRate?: number
  storeServiceRateFlag?: RateFlag
  storeLogisticsRateFlag?: RateFlag
  storeProductRateFlag?: RateFlag
  latitude?: number
  longitude?: number
  /** Distance in metres from the place in the request. */
  distance?: number
  addressTagProvince?: string
  addressTagCity?: string
  addressTagDistrict?: string
  addressTagStreet?: string
  /** Address of the store without province, city and district. */
  addressTagAddress?: string
  optionTagList?: Tag[]
}

export interface StoreDelivery {
  /** Id of the store. */
  id: Id
  /**
   * Minimum order amount for delivery to the place in the request. 0 means any amount. If missing, a store that
   * delivers only nearby is shown with "超出配送范围" (too far away).
   */
  minPrice?: number
  distributionPrice?: number
  distributionPriceType?: CodeOf<typeof distributionPriceTypes>
}

interface StoreDetailQuery {
  storeId: Id
  /** 1 if the response should contain the store's `brandNameList`. */
  needBrand?: number
  /** 1 if the response should contain the store's `optionTagList`. */
  needPromotionIcon?: number
  /** Latitude of the place from which the distance is measured. */
  latitude?: number
  /** Longitude of the place from which the distance is measured. */
  longitude?: number
}

/** Returns the stores of a city where members can choose a personal shop assistant. */
export const info = (data: ItemPaging & { cityCode: Id; orgName?: string }) =>
  getList<StoreRow>('/membra-web/frontapi/store/info/list', data)
/** Returns the shop assistants of a store. */
export const employee = (data: ItemPaging & { entityId: Id }) =>
  getList<StoreEmployee>('/membra-web/frontapi/store/employee/list', data)
const ownGuide = '/crm-web/frontapi/member/guide/get'
/** Returns the member's personal shop assistant and the assistant's store. */
export const get = (end?: typeof logUnlessRefused) =>
  loadAfterChanges('guide', () => getOwnRecord<StoreGuide>(ownGuide, end))
/** Chooses the member's personal shop assistant. */
export const update = (data: StoreGuideChoice) =>
  postWithRetry('/crm-web/frontapi/member/guide/update', data, { record: 'guide' }).then(rememberOwnRecord(ownGuide))

export const getStoreDetail = (data: StoreDetailQuery) =>
  getRecord<StoreDetail>('/membra-web/frontapi/store/home/info/get', data)
/** Returns the delivery fees and the minimum order amounts of these stores, for a delivery to this place. */
export const storeSearchInfoList = (data: { storeIdList: Id[]; longitude?: number; latitude?: number }) =>
  getList<StoreDelivery>('/membra-web/frontapi/store/search/info/list', data)
export const storeSearchInfoForId = (data: { storeId: Id }) =>
  postRecord<{ storeName?: string; detailAddress?: string }>('/membra-web/api/store/getStoreOrgDetailById', data)

/** Returns the stores that the member has lately chosen for scanning and buying goods on site. */
export const getStoreList = () => getList<SearchStore>('/membra-web/frontapi/store/visit/list')
/**
 * Records that the member has chosen the current store for scanning and buying goods on site. The request client adds
 * the store's id.
 */
export const updateStoreList = () => minRequest.post('/membra-web/frontapi/store/visit/update')
