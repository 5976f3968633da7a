import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { getList, getRecord, postList } from './requests'
import { type priceTypes, pricingMethods } from './codes/product'
import type { hermesStatuses, HermesType } from './codes/promotion'
import type { CodeOf, Id, PositionInfo, Tag } from './types'

/**
 * Whether `hermesStockNum` is for this member or for all members.
 * - `ofMember`: number of pieces that this member may still buy. 0 means none, not even at the ordinary price.
 * - `ofAll`: number of pieces left for all members. When none are left, the service must leave the promotion out.
 *   Shoppers can choose more pieces than are left, so the checkout must refuse the purchase, or sell the additional
 *   pieces at the ordinary price.
 */
export const limitRules = { ofMember: 0, ofAll: 1 } as const

export interface PointPrice {
  point: number
  /** Price in yuan that is paid in addition to the points. */
  amount: number
  /** Number of pieces that this member may still buy with points. 0 means none. Missing means no limit. */
  exchangeNum?: number
  /** Number of pieces left for all members. The product's `stockNum` must not be higher. */
  totalNum?: number
}

/** Types of combined products, which consist of other products: the parts are fixed, or the buyer chooses them. */
export const combineTypes = { fixed: 0, chosen: 1 } as const

/** A part of a combined product. */
export interface CombineItem {
  subMpId: Id
  /** Number of pieces of this part in one combined product. Missing means 1. */
  subNum?: number
  combineGroupId?: Id
  /** Number of combined products for which there are enough pieces of this part. */
  stockNum?: number
  /**
   * Amount that this part adds to the price of one combined product, with all its pieces. Ignored if the parts are
   * fixed.
   */
  subAddPrice?: number
  mainPictureUrl?: string
  chineseName?: string
}

export interface CombineGroup {
  id: Id
  groupName?: string
  /**
   * Number of products that the buyer has to choose from this group of a combined product. 0 or missing means any
   * number.
   */
  selectNum?: number
  mpCombineList?: CombineItem[]
}

/**
 * Price and stock of one product in one region. This is the shopper's region, or the pickup station's if the goods are
 * picked up there. Lists copy these fields to their row with the same `mpId`.
 */
export interface MpPriceStock {
  mpId: Id
  /**
   * Id of the variant to which the price and the stock belong. The app preselects this variant, so it should be in
   * stock. If only some variants are in the promotion, `skuId` must be one of these.
   */
  skuId?: Id
  storeId?: Id
  /**
   * Code of the region for which the price was requested. The price isn't valid in any other region. Filled in by the
   * app, not by the service.
   */
  pricedIn?: Id
  /** Price to be paid. Needed only if it is neither `hermesPrice` nor `salePriceWithTax`. */
  productPriceSale?: number | null
  /**
   * Price in the promotion. For a pre-sale, this is the whole price. For a bargain, this is the lowest price. For a
   * promotion that is only `announced`, this is its future price.
   */
  hermesPrice?: number | null
  salePriceWithTax?: number | null
  salePriceWithoutTax?: number | null
  /** Price for the level of this member. Shoppers who aren't logged in get the price that they would pay as members. */
  memberPrice?: number | null
  marketPrice?: number | null
  /** Label beside `hermesPrice`. Live rooms have their own labels for discounts, flash sales and pre-sales. */
  hermesPriceTag?: string | null
  hermesId?: Id | null
  hermesType?: CodeOf<typeof HermesType> | null
  hermesSubType?: CodeOf<typeof HermesType> | null
  /**
   * State of the promotion. `announced` means that nobody can buy the product before the promotion begins. If the
   * product is sold at its ordinary price until then, the service must leave the promotion out.
   */
  hermesStatus?: CodeOf<typeof hermesStatuses> | null
  /** Start of the promotion. For a flash sale, this is the start of its time slot. */
  hermesStartTime?: string | number | null
  /**
   * End of the promotion. For a flash sale, this is the end of its time slot. For a pre-sale, this is the latest time
   * for paying the deposit.
   */
  hermesEndTime?: string | number | null
  /** Number of pieces left in the promotion, for this member or for all (see `limitRule`). Missing means no limit. */
  hermesStockNum?: number | null
  /** Number of pieces that were for sale when the promotion began. */
  hermesTotalStockNum?: number | null
  /**
   * Whether `hermesStockNum` is left for this member or for all members. If missing, the number is for this member, but
   * live rooms show it as the stock for all.
   */
  limitRule?: CodeOf<typeof limitRules> | null
  /** Price in points. Ignored unless `pricingMethods.points` was requested. */
  pointPriceVO?: PointPrice | null
  /**
   * Number of pieces in stock. 0 means sold out. If missing, the product's own page treats the product as sold out, but
   * lists don't. For a combined product, the `stockNum` of its parts may be sent instead.
   */
  stockNum?: number | null
  /**
   * Whether the product can be added to the cart. It has to be in stock, and not of a kind that is bought at once, such
   * as pre-sales and group purchases.
   */
  canAddCart: boolean | number | null
  optionTagList?: Tag[] | null
  singleTagList?: Tag[] | null
  mpCombineGroup?: CombineGroup[] | null
  /** Parts that a combined product contains until the buyer chooses others. */
  checkedCombine?: CombineItem[] | null
  /** Commission in percent for a maker who recommends this product. Missing means 0. */
  commissionRate?: number | null
  /** Commission in yuan for a maker who recommends this product. Missing means 0. */
  rewardsValue?: number | null
}

interface PriceStockQuery {
  ids: Id[]
  areaCode?: Id
  priceType?: CodeOf<typeof priceTypes>
  stockType?: 3
  pricingMethod?: CodeOf<typeof pricingMethods>
  /** 1 if the response has to contain the tags of promotions, since the app shows them. */
  queryHermesTag?: number
  /** Id of a variant, if the app offers only this one. */
  childMpId?: Id
  /** Id of the promotion whose price is shown. */
  hermesId?: Id
  /** Type of the promotion `hermesId`, as a list. Empty without a promotion. */
  hermesTypeList?: CodeOf<typeof HermesType>[]
  /** 0 if the response should contain the prices of neighbours' purchases. */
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
  const response = await getList<MpPriceStock>(path, { activityPlatform, ...data })
  for (const row of response.data) {
    row.pricedIn = data.areaCode
    if (data.pricingMethod !== pricingMethods.points) row.pointPriceVO = null
  }
  return response
}
/**
 * Does the same as `searchResultMpPriceStockList` by POST, since a long list of ids doesn't fit into the url. Returns
 * the rows as the service has sent them, without `pricedIn`. No page calls this.
 */
export const searchResultMpPriceStockListPost = (data: PriceStockQuery) =>
  postList<MpPriceStock>('/social-web/frontapi/searchresult/mp/pricestock/list', { activityPlatform, ...data })
/**
 * Returns whether the product isn't sold at this place (`canAreaNotSale`). Saved addresses may lack coordinates, which
 * `withCoordinatesInTime` adds.
 */
export const getProductSaleArea = (data: SaleAreaQuery, { regionCode: areaCode, latitude, longitude }: PositionInfo) =>
  getRecord<{ canAreaNotSale: boolean }>('/back-product-web/frontapi/product/salearea/get', {
    areaCode,
    latitude,
    longitude,
    ...data,
  })
