import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import type { MpPriceStock } from '@/api/price'
import type { ProductHermesBelt } from '@/api/product'
import { roundYuan } from '@/utils/cents'
import { trackedPricesOf, type GoodsPrice } from '@/utils/goods-price'
import type { PosterOptions } from '@/utils/poster-options'
import { serverTime } from '@/utils/server-time'

/** Promotion as the band under the product's pictures shows it. */
export interface Band extends ProductHermesBelt {
  /** Whether the promotion hasn't started yet. `endTime` is then its start. */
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

/**
 * Returns the running promotion, as far as the price data contain it. The product page shows it until the promotion's
 * own record has loaded. `extra` is the price of the chosen extras.
 */
export const runningBelt = (row: Partial<MpPriceStock>, extra = 0): ProductHermesBelt | null =>
  row.hermesId && row.hermesStatus === hermesStatuses.running
    ? { ...beltOf(row, extra), endTime: momentOf(row.hermesEndTime) }
    : null

/** Returns the promotion if it was announced and hasn't started yet. */
export const announcedBelt = (row: Partial<MpPriceStock>, extra = 0): Band | undefined =>
  row.hermesStatus === hermesStatuses.announced
    ? { ...(row as Band), ...beltOf(row, extra), endTime: momentOf(row.hermesStartTime), isAnnounced: true }
    : undefined

/** Titles of the band, in two lines. */
const titles: Partial<Record<number, string>> = {
  [HermesType.discount]: '限时\n折扣',
  [HermesType.seckill]: '限时\n秒杀',
  [HermesType.groupBuy]: '多人\n拼团',
  [HermesType.communityGroup]: '社区\n团购',
}

/** Returns the kind of a pre-sale: with a deposit, or paid in full. Other kinds have no layout in the band. */
export function preSaleKind({ singleHermesType, singleHermesSubType: kind }: Band) {
  const isKnown = kind === HermesType.preSaleDeposit || kind === HermesType.preSaleWhole
  return singleHermesType === HermesType.preSale && isKnown ? kind : undefined
}

/** Returns the band's title. Promotions without a title have no layout in the band: their price is in the box below. */
export const bandTitle = (band: Band) => (preSaleKind(band) ? '预售' : titles[band.singleHermesType ?? 0])

const isPositive = (amount: unknown) => Number(amount) > 0

/**
 * Whether the band shows how the final price is calculated. It does so if a deposit, discount or coupon lowers the
 * price, but not for a promotion that hasn't started yet.
 */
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

/**
 * Whether the price is shown in the band alone, so that the box below leaves it out. For neighbours' purchases and for
 * promotions that haven't started yet, both show a price.
 */
export const isPriceInBandOnly = (band?: Band | null) =>
  !!band && !band.isAnnounced && !!bandTitle(band) && band.singleHermesType !== HermesType.communityGroup

/**
 * Returns the price for a share poster: the price in the promotion's band, even if the promotion hasn't started yet.
 * Without a band: the price in the box below the pictures. The final price isn't used, since it includes coupons that a
 * friend may not have.
 */
export function posterPrice(goods: GoodsPrice, extra: number, band?: Band | null): PosterOptions {
  const isTitled = !!band && !!bandTitle(band)
  const { money, lineMoney, hermesTag } = isTitled
    ? {
        money: band.hermesPrice,
        lineMoney: preSaleKind(band) ? undefined : band.productSalePrice,
        hermesTag: band.singleHermesTag,
      }
    : { ...trackedPricesOf(goods, shownPrices, extra) }
  return {
    ...(money && { posterPrice: money }),
    ...(lineMoney && { posterLine: lineMoney }),
    ...(hermesTag && { posterTags: [hermesTag] }),
  }
}

/** Parts of a price that the page shows. */
export const shownPrices = { hermesPrice: true, hermesTag: true, showLinePrice: true }
