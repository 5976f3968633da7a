import { reactive } from 'vue'
import { hermesStatuses } from '@/api/codes/promotion'
import { productLivingList } from '@/api/live'
import { searchResultMpPriceStockList, type MpPriceStock } from '@/api/price'
import type { Id, PositionInfo } from '@/api/types'
import { reloadAt } from '@/hooks'
import { isPricedForPlace, priceQueryFor } from '@/store/shop'
import { GoodsPriceModel } from '@/utils/goods-price'
import { runWithBackgroundRetries } from '@/utils/background-retries'
import { serverNow } from '@/utils/server-clock'
import { parseServerTime } from '@/utils/server-time'
import { assignByKey } from '@/shop/block/assign-by-key'
import type { GoodsRow } from './goods-settings'

/**
 * A product with its price and stock, as far as they have loaded. They are valid for the shopper's region or, for goods
 * that are picked up, for the region of the `station`.
 */
export type PricedGoods = Partial<MpPriceStock> & { mpId: Id; station?: PositionInfo }

/**
 * Empty values for a product's promotion and membership fields. They overwrite old values, since the price service
 * leaves out fields that no longer apply. Stock and `canAddCart` aren't among them, since a list's own service may have
 * sent these.
 */
export const emptyPromotionFields: Partial<MpPriceStock> = {
  productPriceSale: null,
  hermesPrice: null,
  memberPrice: null,
  marketPrice: null,
  hermesPriceTag: null,
  hermesId: null,
  hermesType: null,
  hermesSubType: null,
  hermesStatus: null,
  hermesStartTime: null,
  hermesEndTime: null,
  hermesStockNum: null,
  optionTagList: null,
  singleTagList: null,
}

/** Empty values for all fields about price and stock. A product with these values has the price "¥--". */
export const emptyPriceFields: Partial<MpPriceStock> = {
  ...emptyPromotionFields,
  ...new GoodsPriceModel(),
  salePriceWithTax: NaN,
  pointPriceVO: null,
  rewardsValue: null,
  pricedIn: undefined,
}
/**
 * Removes prices that belong to another region. Call it when the current prices have arrived, or couldn't be loaded.
 */
export function removePricesOfOtherRegions(rows: Partial<PricedGoods>[]): void {
  for (const row of rows) if (!isPricedForPlace(row, row.station)) Object.assign(reactive(row), emptyPriceFields)
}

interface PriceOptions {
  isPoints?: boolean
  /** Whether goods of a neighbours' purchase get the price of this purchase. */
  isForGroup?: boolean
  /** Id of the promotion whose price is requested. */
  hermesId?: Id
  /**
   * Returns the station where all these goods are picked up. If missing, prices are loaded for the shopper's own
   * region.
   */
  place?: () => PositionInfo | undefined
}

/**
 * Loads prices and stock, and writes them onto the rows when they arrive. After a failure, the request is repeated in
 * the background.
 */
export async function addGoodsPrices(
  rows: PricedGoods[],
  { isPoints = false, isForGroup = false, hermesId, place }: PriceOptions = {},
): Promise<void> {
  if (!rows.length) return
  await runWithBackgroundRetries(async () => {
    try {
      const { data } = await searchResultMpPriceStockList({
        ...priceQueryFor({ isPoints, place: place?.() }),
        queryHermesTag: 1,
        ignoreCommunityGroupon: isForGroup ? 0 : undefined,
        hermesId,
        ids: rows.map(({ mpId }) => mpId),
      })
      const prices = data?.map((price) => ({ ...emptyPromotionFields, ...price }))
      assignByKey(rows, 'mpId', prices, 'mpId')
    } finally {
      removePricesOfOtherRegions(rows)
    }
  })
}

/**
 * Returns the time at which a product's price changes next: when its announced promotion starts, or when its current
 * promotion ends.
 */
export const nextPriceChangeOf = ({ hermesStatus, hermesStartTime, hermesEndTime }: Partial<MpPriceStock>) =>
  hermesStatus === hermesStatuses.announced ? hermesStartTime : hermesEndTime

/** Reloads the prices of goods whose promotion has just begun or ended. Meant for lists that may stay open for long. */
export function usePromotionPriceReload<Row extends PricedGoods>(
  rows: () => Row[],
  addPrices: (rows: Row[]) => unknown = addGoodsPrices,
): void {
  const isPriceChangeDue = (row: Row) => parseServerTime(nextPriceChangeOf(row) ?? NaN) <= serverNow()
  reloadAt(
    () => rows().map(nextPriceChangeOf),
    () => addPrices(rows().filter(isPriceChangeDue)),
  )
}

export async function addLiveRooms(rows: GoodsRow[]): Promise<void> {
  if (!rows.length) return
  const { data } = await productLivingList({ mpIds: rows.map(({ mpId }) => mpId) })
  const rooms = data.map(({ mpId, liveId }) => ({ mpId, live: liveId }))
  assignByKey(rows, 'mpId', rooms, 'mpId')
}
