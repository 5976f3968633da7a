import { sameId } from '@/utils/same-id'
import { cents, roundYuan } from './cents'

type Amount = number | null

/** A row's price fields before the prices of the shopper's area are laid over it: `Object.assign(row, new …)`. */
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
  /** The promotion's price. */
  hermesPrice?: Amount
  hermesPriceTag?: string | null
  hermesId?: string | number | null
  hermesType?: number | null
  hermesSubType?: number | null
  salePriceWithTax?: Amount
  memberPrice?: Amount
  marketPrice?: Amount
  /** Sold for points, and cash on top. */
  pointPriceVO?: { point: number; amount: number } | null
}

/** What a block of goods shows of their prices. */
export interface GoodsPriceSettings {
  hideRedPrice?: unknown
  /** A second price. */
  hermesPrice?: unknown
  hermesTag?: unknown
  showLinePrice?: unknown
}

/** What goods cost in points. A price of no points and no cash is none. */
export function pointPriceOf<Price extends { point?: number; amount?: number }>({
  pointPriceVO,
}: {
  pointPriceVO?: Price | null
}): Price | undefined {
  const { point = 0, amount = 0 } = pointPriceVO ?? {}
  return point !== 0 || amount !== 0 ? pointPriceVO! : undefined
}

/** Group purchases (2100) and presales (1900) have one price for everybody. */
const kindsWithoutMemberPrice = new Set<unknown>([2100, 1900])

export function mainPrice(goods: GoodsPrice) {
  const { productPriceSale, hermesPrice, salePriceWithTax } = withPromotionPrice(goods)
  return productPriceSale ?? hermesPrice ?? salePriceWithTax
}

/** Bargains (2300) and trials (2500) may cost nothing, and never the ordinary price. */
const ownPricedKinds = new Set<unknown>([2300, 2500])
const freeTrial = 2501

/** The promotion that a price was asked in. */
interface AskedPromotion {
  hermesId?: string | number
  hermesType?: string | number
}

/** A row that has a promotion's price and doesn't tell of what kind it is belongs to the one that was asked for. */
function withKind<Row extends GoodsPrice>(row: Row, asked: AskedPromotion): Row {
  const { hermesId, hermesType, hermesPrice } = row
  const kind = asked.hermesId && Number(asked.hermesType)
  if (hermesType || !kind || hermesPrice == null) return row
  const isAsked = hermesId ? sameId(hermesId, asked.hermesId) : hermesPrice !== 0
  return isAsked ? { ...row, hermesType: kind } : row
}

/** For points, goods neither cost what a promotion says nor wait for it, and its limit isn't theirs. */
const outsidePromotion = {
  hermesId: null,
  hermesType: null,
  hermesSubType: null,
  hermesStatus: null,
  hermesPrice: null,
  hermesPriceTag: null,
}

/**
 * A promotion's price of 0 says that there is none. No price of a free trial says 0; that of another trial, or of a bargain,
 * isn't known then to whoever has come for it.
 */
export function withPromotionPrice<Row extends GoodsPrice>(given: Row, asked: AskedPromotion = {}): Row {
  if (given.hermesPrice && pointPriceOf(given)) return { ...given, ...outsidePromotion }
  const row = withKind(given, asked)
  const { hermesPrice, hermesType, hermesSubType } = row
  if (hermesSubType === freeTrial) return { ...row, hermesPrice: hermesPrice ?? 0 }
  if (!ownPricedKinds.has(hermesType)) return hermesPrice === 0 ? { ...row, hermesPrice: null } : row
  return asked.hermesId && hermesPrice == null ? { ...row, hermesPrice: NaN } : row
}

const pricesOf = (goods: GoodsPrice) => ({
  ...withPromotionPrice(goods),
  main: mainPrice(goods),
  memberPrice: goods.memberPrice || null,
})

/** The amounts that the price line draws; each is missing when it isn't shown. `extra` is on top of every one. */
export function goodsPriceLine(goods: GoodsPrice, settings: GoodsPriceSettings, extra = 0) {
  const { main, hermesPrice, hermesPriceTag, salePriceWithTax, memberPrice, marketPrice } = pricesOf(goods)
  const hasSecond = !kindsWithoutMemberPrice.has(goods.hermesType)
  const isForMembers = hasSecond && memberPrice != null && memberPrice < (hermesPrice ?? salePriceWithTax ?? 0)
  const second = isForMembers ? memberPrice : Object.is(hermesPrice, main) ? null : hermesPrice
  const reference = hermesPrice ?? marketPrice

  const shown = (isShown: unknown, amount?: Amount) =>
    isShown && amount != null ? roundYuan(amount + extra) : undefined
  return {
    main: shown(!settings.hideRedPrice, main),
    second: shown(settings.hermesPrice && hasSecond, second),
    tag: settings.hermesTag ? (isForMembers ? 'member' : hermesPriceTag || undefined) : undefined,
    reference: shown(settings.showLinePrice && (reference ?? 0) > (salePriceWithTax ?? Infinity), reference),
  }
}

/** The one price by which a poster offers the goods, with its label and the price that it is compared to. */
export function goodsPriceReport(goods: GoodsPrice, settings: GoodsPriceSettings, extra = 0) {
  const { main, productPriceSale, hermesPrice, salePriceWithTax, memberPrice, marketPrice, pointPriceVO } =
    pricesOf(goods)
  const usual = hermesPrice ?? productPriceSale ?? salePriceWithTax
  const isMemberPriceLower = memberPrice != null && usual != null && memberPrice < usual
  const best = settings.hermesPrice != null && isMemberPriceLower ? memberPrice : main
  const cash = pointPriceVO?.amount ? `+${cents(pointPriceVO.amount)}元` : ''

  const isPromotion = memberPrice == null || (hermesPrice != null && hermesPrice < memberPrice)
  const compared = hermesPrice ?? (salePriceWithTax == null ? null : marketPrice)
  return {
    money: pointPriceVO?.point ? `${pointPriceVO.point}积分${cash}` : best == null ? '' : roundYuan(best + extra),
    lineMoney: settings.showLinePrice && compared != null ? cents(Math.max(compared, salePriceWithTax ?? 0)) : '',
    hermesTag: settings.hermesTag ? (isPromotion ? goods.hermesPriceTag || '' : '会员价') : '',
  }
}
