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
