import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import type { MpPriceStock } from '@/api/price'
import type { ProductHermesBelt } from '@/api/product'
import { roundYuan } from '@/utils/amounts'
import { posterPricesOf, type GoodsPrice } from '@/utils/goods-price'
import type { PosterOptions } from '@/utils/poster-options'
import { parseServerTime } from '@/utils/server-time'

/** Promotion in the coloured band under the product's pictures, which shows its price and the time left. */
export interface PromotionBand extends ProductHermesBelt {
  /** Whether the promotion hasn't started yet. `endTime` is then its start. */
  isAnnounced?: boolean
}

const addExtra = (extra: number, amount?: number | null) => (amount == null ? undefined : roundYuan(amount + extra))

function promotionFromPrice(row: Partial<MpPriceStock>, extra: number): ProductHermesBelt {
  const { hermesId, hermesType, hermesSubType, hermesPrice, hermesPriceTag, salePriceWithTax } = row
  return {
    hermesId: hermesId ?? undefined,
    singleHermesType: hermesType ?? undefined,
    singleHermesSubType: hermesSubType ?? undefined,
    singleHermesTag: hermesPriceTag ?? undefined,
    hermesPrice: addExtra(extra, hermesPrice),
    productSalePrice: addExtra(extra, salePriceWithTax),
  }
}

const toTimestamp = (time?: string | number | null) => (time ? parseServerTime(time) : undefined)

/**
 * Returns the running promotion, as far as the price data contain it. The product page shows it until the promotion's
 * own record has loaded.
 */
export const runningPromotion = (row: Partial<MpPriceStock>, extra = 0): ProductHermesBelt | null =>
  row.hermesId && row.hermesStatus === hermesStatuses.running
    ? { ...promotionFromPrice(row, extra), endTime: toTimestamp(row.hermesEndTime) }
    : null

/** Returns the promotion if it was announced and hasn't started yet. */
export const announcedPromotion = (row: Partial<MpPriceStock>, extra = 0): PromotionBand | undefined =>
  row.hermesStatus === hermesStatuses.announced
    ? {
        ...(row as PromotionBand),
        ...promotionFromPrice(row, extra),
        endTime: toTimestamp(row.hermesStartTime),
        isAnnounced: true,
      }
    : undefined

/** Titles of the band, in two lines. */
const bandTitles: Partial<Record<number, string>> = {
  [HermesType.discount]: '限时\n折扣',
  [HermesType.seckill]: '限时\n秒杀',
  [HermesType.groupBuy]: '多人\n拼团',
  [HermesType.communityGroup]: '社区\n团购',
}

/** Returns the kind of a pre-sale: with a deposit, or paid in full. Other kinds have no layout in the band. */
export function preSaleTypeOf({ singleHermesType, singleHermesSubType: kind }: PromotionBand) {
  const isKnown = kind === HermesType.preSaleDeposit || kind === HermesType.preSaleWhole
  return singleHermesType === HermesType.preSale && isKnown ? kind : undefined
}

/** Returns the band's title. Promotions without a title have no layout in the band: their price is in the box below. */
export const bandTitleOf = (band: PromotionBand) =>
  preSaleTypeOf(band) ? '预售' : bandTitles[band.singleHermesType ?? 0]

const isPositive = (amount: unknown) => Number(amount) > 0

/**
 * Whether the band shows how the final price is calculated. It does so if a deposit, discount or coupon lowers the
 * price, but not for a promotion that hasn't started yet.
 */
export const hasCalculation = ({
  isAnnounced,
  finalPrice,
  hermesPrice,
  productSalePrice,
  presell,
  discountPrice,
  coupon,
}: PromotionBand) =>
  !isAnnounced &&
  finalPrice != null &&
  [hermesPrice, productSalePrice].some(isPositive) &&
  [presell?.depositSwell, discountPrice, coupon].some(isPositive)

/**
 * Whether the price is shown in the band alone, so that the box below leaves it out. For neighbours' purchases and for
 * promotions that haven't started yet, both show a price.
 */
export const isPriceInBandOnly = (band?: PromotionBand | null) =>
  !!band && !band.isAnnounced && !!bandTitleOf(band) && band.singleHermesType !== HermesType.communityGroup

/**
 * Returns the price for a share poster: the price in the promotion's band or, without a band, in the box below the
 * pictures. The final price isn't used, since it includes coupons that a friend may not have.
 */
export function posterPrice(goods: GoodsPrice, extra: number, band?: PromotionBand | null): PosterOptions {
  const isTitled = !!band && !!bandTitleOf(band)
  const { money, lineMoney, hermesTag } = isTitled
    ? {
        money: band.hermesPrice,
        lineMoney: preSaleTypeOf(band) ? undefined : band.productSalePrice,
        hermesTag: band.singleHermesTag,
      }
    : { ...posterPricesOf(goods, shownPriceParts, extra) }
  return {
    ...(money && { posterPrice: money }),
    ...(lineMoney && { posterLine: lineMoney }),
    ...(hermesTag && { posterTags: [hermesTag] }),
  }
}

export const shownPriceParts = { hermesPrice: true, hermesTag: true, showLinePrice: true }
