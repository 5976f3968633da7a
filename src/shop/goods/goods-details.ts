import { reactive } from 'vue'
import { hermesStatuses } from '@/api/codes/promotion'
import { productLivingList } from '@/api/live'
import { searchResultMpPriceStockList, type MpPriceStock } from '@/api/price'
import type { Id, PositionInfo } from '@/api/types'
import { reloadAt } from '@/hooks'
import { isPricedHere, priceQuestion } from '@/store/shop'
import { GoodsPriceModel } from '@/utils/goods-price'
import { insist } from '@/utils/insist'
import { serverNow } from '@/utils/server-clock'
import { serverTime } from '@/utils/server-time'
import { writeOnto } from '@/shop/block/write-onto'
import type { GoodsRow } from './goods-settings'

/** Goods with their price and stock, as far as they are known: at the shopper's place, or where they are picked up. */
export type PricedGoods = Partial<MpPriceStock> & { mpId: Id; station?: PositionInfo }

/**
 * Of a promotion or a membership: what an answer leaves out, there is none of any more. Stock and what can be bought are
 * known by the rows' own lists, too.
 */
export const noPromotion: Partial<MpPriceStock> = {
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

/** Reads "¥--". */
export const noPrice: Partial<MpPriceStock> = {
  ...noPromotion,
  ...new GoodsPriceModel(),
  salePriceWithTax: NaN,
  pointPriceVO: null,
  rewardsValue: null,
  pricedIn: undefined,
}
/** Goods keep their price until a new one has come. If none comes, that of another region isn't told as this one's. */
export function forgetOldPrices(rows: Partial<PricedGoods>[]): void {
  for (const row of rows) if (!isPricedHere(row, row.station)) Object.assign(reactive(row), noPrice)
}

interface PriceOptions {
  isPoints?: boolean
  isForGroup?: boolean
  hermesId?: Id
  /** Where they are all picked up by now, if they aren't sent. */
  place?: () => PositionInfo | undefined
}

/** What only other services know of goods. It is written onto their rows when it comes. */
export async function addGoodsPrices(
  rows: PricedGoods[],
  { isPoints = false, isForGroup = false, hermesId, place }: PriceOptions = {},
): Promise<void> {
  if (!rows.length) return
  await insist(async () => {
    try {
      const { data } = await searchResultMpPriceStockList({
        ...priceQuestion({ isPoints, place: place?.() }),
        queryHermesTag: 1,
        ignoreCommunityGroupon: isForGroup ? 0 : undefined,
        hermesId,
        ids: rows.map(({ mpId }) => mpId),
      })
      const prices = data?.map((price) => ({ ...noPromotion, ...price }))
      writeOnto(rows, 'mpId', prices, 'mpId')
    } finally {
      forgetOldPrices(rows)
    }
  })
}

/** When the promotion of a price row begins, or else ends. */
export const priceChangesAt = ({ hermesStatus, hermesStartTime, hermesEndTime }: Partial<MpPriceStock>) =>
  hermesStatus === hermesStatuses.announced ? hermesStartTime : hermesEndTime

/** For a list that may stay open for long: as soon as a promotion begins or ends, its goods get their new price. */
export function followPrices<Row extends PricedGoods>(
  rows: () => Row[],
  addPrices: (rows: Row[]) => unknown = addGoodsPrices,
): void {
  const hasChanged = (row: Row) => serverTime(priceChangesAt(row) ?? NaN) <= serverNow()
  reloadAt(
    () => rows().map(priceChangesAt),
    () => addPrices(rows().filter(hasChanged)),
  )
}

export async function addLiveRooms(rows: GoodsRow[]): Promise<void> {
  if (!rows.length) return
  const { data } = await productLivingList({ mpIds: rows.map(({ mpId }) => mpId) })
  const rooms = data.map(({ mpId, liveId }) => ({ mpId, live: liveId }))
  writeOnto(rows, 'mpId', rooms, 'mpId')
}
