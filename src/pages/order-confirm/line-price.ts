import type { CartItem } from '@/api/cart'
import type { CheckoutLine } from '@/api/checkout'

type Priced = Pick<
  CheckoutLine,
  'presell' | 'useVipPrice' | 'vipPrice' | 'hermesPrice' | 'salePrice' | 'mainHermesId' | 'mainHermesPriceTag'
>

function priceOf({ presell, useVipPrice, vipPrice, hermesPrice, salePrice, mainHermesId }: Priced) {
  if (presell) return presell.presellPrice
  if (useVipPrice) return vipPrice
  if (!mainHermesId) return vipPrice || salePrice
  return (vipPrice == null ? hermesPrice : Math.min(hermesPrice ?? 0, vipPrice)) || salePrice
}

/** What one piece costs, and the name of that price: a promotion's or, with true, the members' own. */
export function linePrice(line: Priced, isDeposit = false) {
  const price = priceOf(line)
  const { mainHermesId, hermesPrice, mainHermesPriceTag, vipPrice } = line
  const isPromotion = !isDeposit && mainHermesId && hermesPrice === price && mainHermesPriceTag
  return { price, tag: isPromotion ? mainHermesPriceTag : vipPrice != null && vipPrice === price }
}

/** What has got dearer since the cart showed it, in figures. */
export function risenPrices(lines: CheckoutLine[], shown: CartItem[]): string[] {
  return lines.flatMap((line) => {
    const isSame = ({ itemId, storeMpId }: CartItem) =>
      String(itemId) === String(line.itemId) && String(storeMpId) === String(line.storeMpId)
    const before = shown.find(isSame)
    const [was, is] = [before && (before.hermesPrice ?? before.price), linePrice(line).price]
    const isComparable = was != null && is != null && !before!.packageType && !line.needPoint
    return isComparable && is > was ? `${line.mpName}由¥${was.toFixed(2)}变为¥${is.toFixed(2)}` : []
  })
}
