import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import type { RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { getList, getRecord, postList } from './ask'
import type { Id, PositionInfo, Tag } from './types'

export interface PointPrice {
  point: number
  /** Cash on top of the points. */
  amount: number
  exchangeNum?: number
  totalNum?: number
}

/** A part of a combined product. */
export interface CombineItem {
  subMpId: Id
  /** Pieces in one set; one where it isn't told. */
  subNum?: number
  combineGroupId?: Id
  stockNum?: number
  subAddPrice?: number
  mainPictureUrl?: string
  chineseName?: string
}

export interface CombineGroup {
  id: Id
  groupName?: string
  /** How many have to be chosen. */
  selectNum?: number
  mpCombineList?: CombineItem[]
}

/** Price and stock of one product in the member's area; lists lay it over the row with the same `mpId`. */
export interface MpPriceStock {
  mpId: Id
  skuId?: Id
  storeId?: Id
  /** The region that was asked about: the price holds in no other. */
  pricedIn?: Id
  productPriceSale?: number | null
  hermesPrice?: number | null
  salePriceWithTax?: number | null
  salePriceWithoutTax?: number | null
  memberPrice?: number | null
  marketPrice?: number | null
  hermesPriceTag?: string | null
  hermesId?: Id | null
  hermesType?: number | null
  hermesSubType?: number | null
  /** 2 the promotion has not started yet, 4 it is running. */
  hermesStatus?: number | null
  hermesStartTime?: string | number | null
  hermesEndTime?: string | number | null
  hermesStockNum?: number | null
  hermesTotalStockNum?: number | null
  /** 0: `hermesStockNum` is what this member may still buy; else it is what all have left. */
  limitRule?: number | null
  pointPriceVO?: PointPrice | null
  stockNum?: number | null
  canAddCart?: boolean | number | null
  optionTagList?: Tag[] | null
  singleTagList?: Tag[] | null
  mpCombineGroup?: CombineGroup[] | null
  checkedCombine?: CombineItem[] | null
  /** What a maker earns with it: in percent, and in yuan. */
  commissionRate?: number | null
  rewardsValue?: number | null
}

interface PriceStockQuery {
  ids: Id[]
  areaCode?: Id
  /** 7, or 1 for points prices. */
  priceType?: number
  stockType?: number
  /** 1, or 2 for points prices. */
  pricingMethod?: number
  queryHermesTag?: number
  childMpId?: Id
  hermesId?: Id
  hermesTypeList?: number[]
  ignoreCommunityGroupon?: number
}

interface SaleAreaQuery {
  mpId: Id
  storeId?: Id
  selfStationId?: Id
  hermesId?: Id
}

export async function searchResultMpPriceStockList(data: PriceStockQuery, options: RequestOptions = {}) {
  const path = '/social-web/frontapi/searchresult/mp/pricestock/list'
  const reply = await getList<MpPriceStock>(path, { activityPlatform, ...data }, options)
  return { ...reply, data: reply.data.map((row): MpPriceStock => ({ ...row, pricedIn: data.areaCode })) }
}
/** For rows that are shown already: nobody waits for them. */
export const getPricesOfRows = (data: PriceStockQuery) => searchResultMpPriceStockList(data, quietly)
/** The same question as a POST, for lists of ids too long for an address. */
export const searchResultMpPriceStockListPost = (data: PriceStockQuery) =>
  postList<MpPriceStock>('/social-web/frontapi/searchresult/mp/pricestock/list', { activityPlatform, ...data })
/** Whether the place is served goes by its point, too, which a saved address may lack: `withPointInTime` looks it up. */
export const getProductSaleArea = (data: SaleAreaQuery, { regionCode: areaCode, latitude, longitude }: PositionInfo) =>
  getRecord<{ canAreaNotSale: boolean }>(
    '/back-product-web/frontapi/product/salearea/get',
    { areaCode, latitude, longitude, ...data },
    quietly,
  )
