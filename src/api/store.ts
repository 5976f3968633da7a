import type { noteFailure } from '@/utils/failures'
import { minRequest } from '@/utils/request/min-request'
import { postAgain } from '@/utils/sending'
import { getList, getOwn, getRecord, noteOwn, postRecord } from './ask'
import type { SearchStore } from './search'
import type { CodeOf, Id, ItemPaging, Tag } from './types'

export const storeTypes = { franchise: 1, own: 2 } as const
/** Whether delivery costs the `distributionPrice`. Without it the blocks of pages tell no fee. */
export const distributionPriceTypes = { paid: 1, free: 2 } as const

/** The member's personal shop assistant; every field is empty when there is none. */
export interface StoreGuide {
  /** The store's, as `storeId` is, without which the page shows no store. */
  id?: Id
  storeId?: Id
  storeName?: string
  /** Of two names either will do. */
  logoUrl?: string
  storeLogoUrl?: string
  contactMobileNo?: string
  storePhone?: string
  guideId?: Id
  guideName?: string
  guidePhone?: string
  headPicUrl?: string
  cityName?: string
}

interface StoreGuideChoice {
  /** 0, or the region code of a store that was picked. */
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
  /** The district. */
  regionName?: string
  regionCode: Id
  logoUrl?: string
  contactMobileNo?: string
}

type RateFlag = '高' | '中' | '低'

export interface StoreDetail {
  storeId: Id
  /** The same id once more: pages open and follow the store by either. */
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
  /** In metres. */
  distance?: number
  addressTagProvince?: string
  addressTagCity?: string
  addressTagDistrict?: string
  addressTagStreet?: string
  /** Without its regions. */
  addressTagAddress?: string
  optionTagList?: Tag[]
}

export interface StoreDelivery {
  /** The store's id. */
  id: Id
  /** The least that is delivered to this place: 0 for any amount. Without it the store reads "超出配送范围". */
  minPrice?: number
  distributionPrice?: number
  distributionPriceType?: CodeOf<typeof distributionPriceTypes>
}

interface StoreDetailQuery {
  storeId: Id
  /** 1: `brandNameList` and `optionTagList` are shown. */
  needBrand?: number
  needPromotionIcon?: number
  /** From where the distance is told. */
  latitude?: number
  longitude?: number
}

/** The stores of a city. */
export const info = (data: ItemPaging & { cityCode: Id; orgName?: string }) =>
  getList<StoreRow>('/membra-web/frontapi/store/info/list', data)
/** The shopping guides of a store. */
export const employee = (data: ItemPaging & { entityId: Id }) =>
  getList<StoreEmployee>('/membra-web/frontapi/store/employee/list', data)
const ownGuide = '/crm-web/frontapi/member/guide/get'
/** The member's own shopping guide, and their store. */
export const get = (end?: typeof noteFailure) => getOwn<StoreGuide>(ownGuide, end)
/** Chooses the guide. */
export const update = (data: StoreGuideChoice) =>
  postAgain('/crm-web/frontapi/member/guide/update', data).then(noteOwn(ownGuide))

export const getStoreDetail = (data: StoreDetailQuery) =>
  getRecord<StoreDetail>('/membra-web/frontapi/store/home/info/get', data)
/** What these stores take for delivery. */
export const storeSearchInfoList = (data: { storeIdList: Id[]; longitude?: number; latitude?: number }) =>
  getList<StoreDelivery>('/membra-web/frontapi/store/search/info/list', data)
export const storeSearchInfoForId = (data: { storeId: Id }) =>
  postRecord<{ storeName?: string; detailAddress?: string }>('/membra-web/api/store/getStoreOrgDetailById', data)

/** The stores that the member visited lately. */
export const getStoreList = () => getList<SearchStore>('/membra-web/frontapi/store/visit/list')
/** Counts as a visit to the current store, whose id the request client adds. */
export const updateStoreList = () => minRequest.post('/membra-web/frontapi/store/visit/update')
