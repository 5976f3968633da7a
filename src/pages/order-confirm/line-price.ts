import type { CheckoutLine } from '@/api/checkout'
import { lineKey } from '@/shop/payment/seen-prices'
import { cents, roundYuan } from '@/utils/cents'

type Priced = Pick<
  CheckoutLine,
  'presell' | 'useVipPrice' | 'vipPrice' | 'hermesPrice' | 'salePrice' | 'mainHermesId' | 'mainHermesPriceTag'
>

/** A member price of 0 is none. */
function priceOf({ presell, useVipPrice, vipPrice, hermesPrice, salePrice, mainHermesId }: Priced) {
  if (presell) return presell.presellPrice
  if (vipPrice && (useVipPrice || !mainHermesId)) return vipPrice
  if (!mainHermesId) return salePrice
  return (vipPrice ? Math.min(hermesPrice ?? 0, vipPrice) : hermesPrice) || salePrice
}

/** What one piece costs, and the name of that price: a promotion's or, with true, the members' own. */
export function linePrice(line: Priced, isDeposit = false) {
  const price = priceOf(line)
  const { mainHermesId, hermesPrice, mainHermesPriceTag, vipPrice } = line
  const isPromotion = !isDeposit && mainHermesId && hermesPrice === price && mainHermesPriceTag
  return { price, tag: isPromotion ? mainHermesPriceTag : !!vipPrice && vipPrice === price }
}

/** Add-ons stand below their dish; some services count them into its price, too. */
const withExtras = (price: number, { ingredientList = [], combinationGroupList = [] }: CheckoutLine) =>
  [
    ...ingredientList.map(({ floatPrice }) => floatPrice),
    ...combinationGroupList.flatMap(({ combinationList = [] }) => combinationList.map(({ comboPrice }) => comboPrice)),
  ].reduce((total, extra) => roundYuan(total + (extra ?? 0)), price)

/** What has got dearer since the shopper saw it, in figures; `seen` is by `lineKey`. */
export const risenPrices = (lines: CheckoutLine[], seen: Record<string, number>) =>
  lines.flatMap((line) => {
    // What is bought at once gets its id here.
    const key = [line, { ...line, itemId: undefined }].map(lineKey).find((key) => key in seen) ?? ''
    const [was, is] = [seen[key], linePrice(line).price]
    // What is tried or was won is still free, though it shows what others pay.
    const isFree = was === 0 && line.hermesPrice === 0
    const isDearer = was !== undefined && is != null && is > was && is !== withExtras(was, line)
    const hasRisen = isDearer && !isFree && !line.needPoint
    return hasRisen ? { key, text: `${line.mpName ?? '商品'}由¥${cents(was)}变为¥${cents(is)}` } : []
  })
