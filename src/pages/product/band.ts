import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import type { MpPriceStock } from '@/api/price'
import type { ProductHermesBelt } from '@/api/product'
import { roundYuan } from '@/utils/cents'
import { goodsPriceReport, type GoodsPrice } from '@/utils/goods-price'
import type { PosterOptions } from '@/utils/poster-options'
import { serverTime } from '@/utils/server-time'

/** A promotion as the band under the pictures tells it. */
export interface Band extends ProductHermesBelt {
  /** It has not started yet; `endTime` is when it does. */
  isAnnounced?: boolean
}

const plus = (extra: number, amount?: number | null) => (amount == null ? undefined : roundYuan(amount + extra))

function beltOf(row: Partial<MpPriceStock>, extra: number): ProductHermesBelt {
  const { hermesId, hermesType, hermesSubType, hermesPrice, hermesPriceTag, salePriceWithTax } = row
  return {
    hermesId: hermesId ?? undefined,
    singleHermesType: hermesType ?? undefined,
    singleHermesSubType: hermesSubType ?? undefined,
    singleHermesTag: hermesPriceTag ?? undefined,
    hermesPrice: plus(extra, hermesPrice),
    productSalePrice: plus(extra, salePriceWithTax),
  }
}

const momentOf = (time?: string | number | null) => (time ? serverTime(time) : undefined)

/** The running promotion as the price row tells it, until its own record has come. */
export const runningBelt = (row: Partial<MpPriceStock>, extra = 0): ProductHermesBelt | null =>
  row.hermesId && row.hermesStatus === hermesStatuses.running
    ? { ...beltOf(row, extra), endTime: momentOf(row.hermesEndTime) }
    : null

/** Nothing unless the promotion has still to start. */
export const announcedBelt = (row: Partial<MpPriceStock>, extra = 0): Band | undefined =>
  row.hermesStatus === hermesStatuses.announced
    ? { ...(row as Band), ...beltOf(row, extra), endTime: momentOf(row.hermesStartTime), isAnnounced: true }
    : undefined

/** In two lines. */
const titles: Partial<Record<number, string>> = {
  [HermesType.discount]: '限时\n折扣',
  [HermesType.seckill]: '限时\n秒杀',
  [HermesType.groupBuy]: '多人\n拼团',
  [HermesType.communityGroup]: '社区\n团购',
}

/** A pre-sale is of one of two kinds, or has no layout of its own. */
export function preSaleKind({ singleHermesType, singleHermesSubType: kind }: Band) {
  const isKnown = kind === HermesType.preSaleDeposit || kind === HermesType.preSaleWhole
  return singleHermesType === HermesType.preSale && isKnown ? kind : undefined
}

/** Nothing for a kind that has no layout of its own: its price stands in the box below. */
export const bandTitle = (band: Band) => (preSaleKind(band) ? '预售' : titles[band.singleHermesType ?? 0])

const isPositive = (amount: unknown) => Number(amount) > 0

/** Whether the final price is less than the one that stands there: what it is made of is told then. */
export const hasSum = ({
  isAnnounced,
  finalPrice,
  hermesPrice,
  productSalePrice,
  presell,
  discountPrice,
  coupon,
}: Band) =>
  !isAnnounced &&
  finalPrice != null &&
  [hermesPrice, productSalePrice].some(isPositive) &&
  [presell?.depositSwell, discountPrice, coupon].some(isPositive)

/** The price stands in the band alone then. */
export const tellsPrice = (band?: Band | null) =>
  !!band && !band.isAnnounced && !!bandTitle(band) && band.singleHermesType !== HermesType.communityGroup

/** A poster tells the price that the page tells: nobody knows which coupons a friend has. */
export function posterPrice(goods: GoodsPrice, extra: number, band?: Band | null): PosterOptions {
  const isTitled = !!band && !!bandTitle(band)
  const { money, lineMoney, hermesTag } = isTitled
    ? {
        money: band.hermesPrice,
        lineMoney: preSaleKind(band) ? undefined : band.productSalePrice,
        hermesTag: band.singleHermesTag,
      }
    : { ...goodsPriceReport(goods, shownPrices, extra) }
  return {
    ...(money && { posterPrice: money }),
    ...(lineMoney && { posterLine: lineMoney }),
    ...(hermesTag && { posterTags: [hermesTag] }),
  }
}

/** What the page shows of a price. */
export const shownPrices = { hermesPrice: true, hermesTag: true, showLinePrice: true }
