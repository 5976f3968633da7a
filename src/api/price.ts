import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { getList, getRecord, postList } from './ask'
import { type priceTypes, pricingMethods } from './codes/product'
import type { hermesStatuses, HermesType } from './codes/promotion'
import type { CodeOf, Id, PositionInfo, Tag } from './types'

/**
 * Whether `hermesStockNum` is what this member may still buy, where 0 is nothing, not even at the ordinary price, or what is left
 * for all: once there is nothing, the row comes without its promotion. Whoever chooses more than that hears of it at the checkout.
 */
export const limitRules = { ofMember: 0, ofAll: 1 } as const

export interface PointPrice {
  point: number
  /** Yuan on top of the points. */
  amount: number
  /** How many this member may still have. 0 is none; where it isn't told, there is no limit. */
  exchangeNum?: number
  /** How many are left for all. The row's `stockNum` must not be higher. */
  totalNum?: number
}

/** Of a combined product the parts are fixed, or the buyer chooses them. */
export const combineTypes = { fixed: 0, chosen: 1 } as const

/** A part of a combined product. */
export interface CombineItem {
  subMpId: Id
  /** Pieces in one set; one where it isn't told. */
  subNum?: number
  combineGroupId?: Id
  /** For how many sets there is enough of it. */
  stockNum?: number
  /** What it adds to the price of the set, with all its pieces. */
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
  /** The variant whose price and stock it is: a series opens with it, so it should be one that there is. */
  skuId?: Id
  storeId?: Id
  /** The region that was asked about: the price holds in no other. */
  pricedIn?: Id
  /** Only where it costs another price than the two that follow. */
  productPriceSale?: number | null
  /** The promotion's: of a pre-sale the whole price, of a bargain the lowest, and of one that is `announced` what it will be. */
  hermesPrice?: number | null
  salePriceWithTax?: number | null
  salePriceWithoutTax?: number | null
  /** What this member pays by their level. Guests are shown what they would pay as members. */
  memberPrice?: number | null
  marketPrice?: number | null
  /** Stands beside `hermesPrice`. Live rooms have words of their own for discounts, seckills and pre-sales. */
  hermesPriceTag?: string | null
  hermesId?: Id | null
  hermesType?: CodeOf<typeof HermesType> | null
  hermesSubType?: CodeOf<typeof HermesType> | null
  /**
   * With `announced` nobody can buy it before the promotion begins. Goods that are sold at their ordinary price until then are
   * answered without the promotion.
   */
  hermesStatus?: CodeOf<typeof hermesStatuses> | null
  /** Of a seckill those of its slot; a pre-sale ends with its deposit. */
  hermesStartTime?: string | number | null
  hermesEndTime?: string | number | null
  /** As `limitRule` says. Missing, there is no limit. */
  hermesStockNum?: number | null
  /** How many there were when the promotion began. */
  hermesTotalStockNum?: number | null
  /** Nothing counts as `ofMember`. */
  limitRule?: CodeOf<typeof limitRules> | null
  /** Counts only where `pricingMethods.points` was asked for. */
  pointPriceVO?: PointPrice | null
  /** Of a set its parts may tell it instead. Who tells none sells nothing. */
  stockNum?: number | null
  /** There is some, and it isn't bought at once, as pre-sales and group purchases are. */
  canAddCart: boolean | number | null
  optionTagList?: Tag[] | null
  singleTagList?: Tag[] | null
  mpCombineGroup?: CombineGroup[] | null
  /** The parts that a set has until others are chosen. */
  checkedCombine?: CombineItem[] | null
  /** What a maker earns with it: in percent, and in yuan. Missing, it is nothing. */
  commissionRate?: number | null
  rewardsValue?: number | null
}

interface PriceStockQuery {
  ids: Id[]
  areaCode?: Id
  priceType?: CodeOf<typeof priceTypes>
  /** Always 3. */
  stockType?: number
  pricingMethod?: CodeOf<typeof pricingMethods>
  /** 1: the tags are shown. */
  queryHermesTag?: number
  /** The only variant that is offered. */
  childMpId?: Id
  /** The promotion, or the kind of promotion, whose price is shown. */
  hermesId?: Id
  hermesTypeList?: CodeOf<typeof HermesType>[]
  /** 0: what neighbours buy together has their price. */
  ignoreCommunityGroupon?: number
}

interface SaleAreaQuery {
  mpId: Id
  storeId?: Id
  selfStationId?: Id
  hermesId?: Id
}

export async function searchResultMpPriceStockList(data: PriceStockQuery) {
  const path = '/social-web/frontapi/searchresult/mp/pricestock/list'
  const reply = await getList<MpPriceStock>(path, { activityPlatform, ...data })
  for (const row of reply.data) {
    row.pricedIn = data.areaCode
    if (data.pricingMethod !== pricingMethods.points) row.pointPriceVO = null
  }
  return reply
}
/** The same question as a POST, for lists of ids too long for an address. */
export const searchResultMpPriceStockListPost = (data: PriceStockQuery) =>
  postList<MpPriceStock>('/social-web/frontapi/searchresult/mp/pricestock/list', { activityPlatform, ...data })
/** Whether the place is served goes by its point, too, which a saved address may lack: `withPointInTime` looks it up. */
export const getProductSaleArea = (data: SaleAreaQuery, { regionCode: areaCode, latitude, longitude }: PositionInfo) =>
  getRecord<{ canAreaNotSale: boolean }>('/back-product-web/frontapi/product/salearea/get', {
    areaCode,
    latitude,
    longitude,
    ...data,
  })
