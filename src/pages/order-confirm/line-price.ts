import type { CheckoutLine } from '@/api/checkout'
import { lineKeyOf } from '@/shop/payment/seen-prices'
import { formatAmount, roundYuan } from '@/utils/amounts'

type PricedLine = Pick<
  CheckoutLine,
  'presell' | 'useVipPrice' | 'vipPrice' | 'hermesPrice' | 'salePrice' | 'mainHermesId' | 'mainHermesPriceTag'
>

/** Returns the price of one piece. A member price of 0 means that there is no member price. */
function unitPriceOf({ presell, useVipPrice, vipPrice, hermesPrice, salePrice, mainHermesId }: PricedLine) {
  if (presell) return presell.presellPrice
  if (vipPrice && (useVipPrice || !mainHermesId)) return vipPrice
  if (!mainHermesId) return salePrice
  return (vipPrice ? Math.min(hermesPrice ?? 0, vipPrice) : hermesPrice) || salePrice
}

/**
 * Returns the price of one piece and its label. The label is the name of a promotion's price, `true` for the member
 * price, or `false` for a price without a label.
 */
export function unitPriceAndTagOf(line: PricedLine, isDeposit = false) {
  const price = unitPriceOf(line)
  const { mainHermesId, hermesPrice, mainHermesPriceTag, vipPrice } = line
  const isPromotion = !isDeposit && mainHermesId && hermesPrice === price && mainHermesPriceTag
  return { price, tag: isPromotion ? mainHermesPriceTag : !!vipPrice && vipPrice === price }
}

/**
 * Returns the price of a dish with its extras and chosen parts. Some services send this sum in place of the dish's own
 * price. The dish hasn't become more expensive then.
 */
const priceWithExtras = (price: number, { ingredientList = [], combinationGroupList = [] }: CheckoutLine) =>
  [
    ...ingredientList.map(({ floatPrice }) => floatPrice),
    ...combinationGroupList.flatMap(({ combinationList = [] }) => combinationList.map(({ comboPrice }) => comboPrice)),
  ].reduce((total, extra) => roundYuan(total + (extra ?? 0)), price)

/**
 * Finds the order lines whose price has risen since the shopper saw it. Returns the key of each line, and a text that
 * names both prices. `seen` contains the earlier prices, by the keys from `lineKeyOf`.
 */
export const findRisenPrices = (lines: CheckoutLine[], seen: Record<string, number>) =>
  lines.flatMap((line) => {
    // Goods that are bought without the cart get their `itemId` only at the checkout. Their earlier price was saved
    // without an `itemId`, and is found without it.
    const key = [line, { ...line, itemId: undefined }].map(lineKeyOf).find((key) => key in seen) ?? ''
    const [was, is] = [seen[key], unitPriceAndTagOf(line).price]
    // Free trials and prizes are still free, although their order line also has the normal price.
    const isFree = was === 0 && line.hermesPrice === 0
    const isDearer = was !== undefined && is != null && is > was && is !== priceWithExtras(was, line)
    const hasRisen = isDearer && !isFree && !line.needPoint
    return hasRisen ? { key, text: `${line.mpName ?? '商品'}由¥${formatAmount(was)}变为¥${formatAmount(is)}` } : []
  })
