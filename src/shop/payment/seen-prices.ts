import type { Id } from '@/api/types'
import { minCache } from '@/utils/min-cache'

interface ChosenLine {
  itemId?: Id
  storeMpId: Id
  num: number
}

/**
 * Returns a key for an order line. It contains variant and quantity, since another variant or quantity may have another
 * price.
 */
export const lineKeyOf = ({ itemId, storeMpId, num }: ChosenLine) => [itemId, storeMpId, num].join()

/** Name under which prices are saved for goods that are bought from a product's page, without the cart. */
export const noCartKey = 'atOnce'

/**
 * Saves the prices that the shopper has seen, so that the checkout can point out a higher price. `cartKey` is a cart's
 * key, or `noCartKey`.
 */
export function saveSeenPrices(cartKey: string, prices: [line: ChosenLine, price: number][]) {
  const saved = minCache.get('seenPrices')
  // Keeps the lowest price that the shopper has seen in a cart, so that the checkout can compare with it. The cart
  // itself doesn't point out a higher price.
  const earlierPrices = cartKey === noCartKey ? {} : (saved?.[cartKey] ?? {})
  const priceEntries = prices.map(([line, price]) => [
    lineKeyOf(line),
    Math.min(price, earlierPrices[lineKeyOf(line)] ?? price),
  ])
  minCache.set('seenPrices', { ...saved, [cartKey]: Object.fromEntries(priceEntries) })
}

/** Returns the prices that the shopper has seen, by `lineKeyOf`. */
export function seenPrices(isWithoutCart: boolean): Record<string, number> {
  const { [noCartKey]: pricesWithoutCart, ...carts } = minCache.get('seenPrices') ?? {}
  return isWithoutCart ? (pricesWithoutCart ?? {}) : Object.assign({}, ...Object.values(carts))
}

/** Removes saved prices after the checkout has pointed out that they have risen. */
export function forgetSeenPrices(keys: string[]) {
  const remainingPrices = Object.entries(minCache.get('seenPrices') ?? {}).map(([cartKey, prices]) => [
    cartKey,
    Object.fromEntries(Object.entries(prices).filter(([key]) => !keys.includes(key))),
  ])
  minCache.set('seenPrices', Object.fromEntries(remainingPrices))
}
