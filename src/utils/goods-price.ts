// Chooses which prices of a product are shown. A product may have several: the usual price, one in a promotion, one for
// members, and one in points. Fields whose names begin with `hermes` belong to the promotion.
import { sameId } from '@/utils/same-id'
import { formatAmount, roundYuan } from './amounts'

type Amount = number | null

/**
 * Empty price fields. `Object.assign(row, new GoodsPriceModel())` removes the prices that came with a product. The
 * prices for the shopper's region are loaded afterwards.
 */
export class GoodsPriceModel {
  canAddCart: boolean | number | null = null
  hermesPrice: Amount = null
  hermesPriceTag: string | null = null
  hermesStockNum: Amount = null
  hermesSubType: number | null = null
  hermesType: number | null = null
  marketPrice: Amount = null
  memberPrice: Amount = null
  optionTagList: { tagName: string }[] | null = null
  salePriceWithTax: Amount = null
  salePriceWithoutTax: Amount = null
  singleTagList: { tagName: string }[] | null = null
  stockNum: Amount = null
}

export interface GoodsPrice {
  productPriceSale?: Amount
  hermesPrice?: Amount
  hermesPriceTag?: string | null
  hermesId?: string | number | null
  hermesType?: number | null
  hermesSubType?: number | null
  salePriceWithTax?: Amount
  memberPrice?: Amount
  marketPrice?: Amount
  /** Price in points, plus an amount in yuan. */
  pointPriceVO?: { point: number; amount: number } | null
}

/** Settings of a block of goods that say which prices it shows. */
export interface GoodsPriceSettings {
  hideRedPrice?: unknown
  /** Whether a second price is shown, such as that for members. */
  hermesPrice?: unknown
  hermesTag?: unknown
  showLinePrice?: unknown
}

/** Returns the price in points, if there is one. 0 points and 0 yuan mean that there is none. */
export function pointPriceOf<Price extends { point?: number; amount?: number }>({
  pointPriceVO,
}: {
  pointPriceVO?: Price | null
}): Price | undefined {
  const { point = 0, amount = 0 } = pointPriceVO ?? {}
  return point !== 0 || amount !== 0 ? pointPriceVO! : undefined
}

/** Types of promotions in which everybody pays the same price: group purchases (2100) and presales (1900). */
const kindsWithoutMemberPrice = new Set<unknown>([2100, 1900])

export function mainPriceOf(goods: GoodsPrice) {
  const { productPriceSale, hermesPrice, salePriceWithTax } = withPromotionPrice(goods)
  return productPriceSale ?? hermesPrice ?? salePriceWithTax
}

/** Types of promotions whose goods never have their usual price, and may be free: bargains (2300) and trials (2500). */
const ownPricedKinds = new Set<unknown>([2300, 2500])
const freeTrial = 2501

interface RequestedPromotion {
  hermesId?: string | number
  hermesType?: string | number
}

/**
 * Adds the type of the requested promotion to a row that has a promotion's price, but no type. A row that names another
 * promotion stays as it is.
 */
function withRequestedPromotion<Row extends GoodsPrice>(row: Row, requested: RequestedPromotion): Row {
  const { hermesId, hermesType, hermesPrice } = row
  const kind = requested.hermesId && Number(requested.hermesType)
  if (hermesType || !kind || hermesPrice == null) return row
  const isRequested = hermesId ? sameId(hermesId, requested.hermesId) : hermesPrice !== 0
  return isRequested ? { ...row, hermesType: kind } : row
}

/**
 * Empty promotion fields for goods that are paid with points. Such goods can't have the promotion's price, start or
 * limit.
 */
const outsidePromotion = {
  hermesId: null,
  hermesType: null,
  hermesSubType: null,
  hermesStatus: null,
  hermesPrice: null,
  hermesPriceTag: null,
}

/**
 * Corrects the promotion's price of a product:
 * - In most promotions, a price of 0 means that there is none.
 * - A free trial without a price costs 0.
 * - In bargains and other trials, 0 is a real price. A missing one is unknown (`NaN`) if the price was requested for a
 *   promotion.
 * - For goods that are paid with points, the promotion doesn't apply.
 */
export function withPromotionPrice<Row extends GoodsPrice>(given: Row, requested: RequestedPromotion = {}): Row {
  if (given.hermesPrice && pointPriceOf(given)) return { ...given, ...outsidePromotion }
  const row = withRequestedPromotion(given, requested)
  const { hermesPrice, hermesType, hermesSubType } = row
  if (hermesSubType === freeTrial) return { ...row, hermesPrice: hermesPrice ?? 0 }
  if (!ownPricedKinds.has(hermesType)) return hermesPrice === 0 ? { ...row, hermesPrice: null } : row
  return requested.hermesId && hermesPrice == null ? { ...row, hermesPrice: NaN } : row
}

const correctedPricesOf = (goods: GoodsPrice) => ({
  ...withPromotionPrice(goods),
  main: mainPriceOf(goods),
  memberPrice: goods.memberPrice || null,
})

/**
 * Returns the amounts that the price line shows. Those that aren't shown are missing. `extra` is added to each amount.
 */
export function priceLineOf(goods: GoodsPrice, settings: GoodsPriceSettings, extra = 0) {
  const { main, hermesPrice, hermesPriceTag, salePriceWithTax, memberPrice, marketPrice } = correctedPricesOf(goods)
  const hasSecond = !kindsWithoutMemberPrice.has(goods.hermesType)
  const isForMembers = hasSecond && memberPrice != null && memberPrice < (hermesPrice ?? salePriceWithTax ?? 0)
  const second = isForMembers ? memberPrice : Object.is(hermesPrice, main) ? null : hermesPrice
  const reference = hermesPrice ?? marketPrice

  const amountIfShown = (isShown: unknown, amount?: Amount) =>
    isShown && amount != null ? roundYuan(amount + extra) : undefined
  return {
    main: amountIfShown(!settings.hideRedPrice, main),
    second: amountIfShown(settings.hermesPrice && hasSecond, second),
    tag: settings.hermesTag ? (isForMembers ? 'member' : hermesPriceTag || undefined) : undefined,
    reference: amountIfShown(settings.showLinePrice && (reference ?? 0) > (salePriceWithTax ?? Infinity), reference),
  }
}

/** Returns the price that a poster shows, with its label and the price that is crossed out. */
export function posterPricesOf(goods: GoodsPrice, settings: GoodsPriceSettings, extra = 0) {
  const { main, productPriceSale, hermesPrice, salePriceWithTax, memberPrice, marketPrice, pointPriceVO } =
    correctedPricesOf(goods)
  const usual = hermesPrice ?? productPriceSale ?? salePriceWithTax
  const isMemberPriceLower = memberPrice != null && usual != null && memberPrice < usual
  const best = settings.hermesPrice != null && isMemberPriceLower ? memberPrice : main
  const cash = pointPriceVO?.amount ? `+${formatAmount(pointPriceVO.amount)}元` : ''

  const isPromotion = memberPrice == null || (hermesPrice != null && hermesPrice < memberPrice)
  const compared = hermesPrice ?? (salePriceWithTax == null ? null : marketPrice)
  return {
    money: pointPriceVO?.point ? `${pointPriceVO.point}积分${cash}` : best == null ? '' : roundYuan(best + extra),
    lineMoney:
      settings.showLinePrice && compared != null ? formatAmount(Math.max(compared, salePriceWithTax ?? 0)) : '',
    hermesTag: settings.hermesTag ? (isPromotion ? goods.hermesPriceTag || '' : '会员价') : '',
  }
}
