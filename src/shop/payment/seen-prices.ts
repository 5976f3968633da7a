import type { Id } from '@/api/types'
import { minCache } from '@/utils/min-cache'

interface ChosenLine {
  itemId?: Id
  storeMpId: Id
  num: number
}

/** A line as it was chosen: another variant or quantity may have another price. */
export const lineKey = ({ itemId, storeMpId, num }: ChosenLine) => [itemId, storeMpId, num].join()

/** What is bought from a product's page, without a cart. */
export const atOnce = 'atOnce'

/** Remembers what lines have cost: a rise is told before paying, even if the app was closed in between. */
export function notePrices(place: string, prices: [line: ChosenLine, price: number][]) {
  const seen = minCache.get('seenPrices')
  // In a cart a higher price follows the lower one without a word.
  const before = place === atOnce ? {} : (seen?.[place] ?? {})
  const now = prices.map(([line, price]) => [lineKey(line), Math.min(price, before[lineKey(line)] ?? price)])
  minCache.set('seenPrices', { ...seen, [place]: Object.fromEntries(now) })
}

/** By `lineKey`. */
export function seenPrices(isAtOnce: boolean): Record<string, number> {
  const { [atOnce]: own, ...carts } = minCache.get('seenPrices') ?? {}
  return isAtOnce ? (own ?? {}) : Object.assign({}, ...Object.values(carts))
}

/** They have been told. */
export function forgetPrices(keys: string[]) {
  const places = Object.entries(minCache.get('seenPrices') ?? {}).map(([place, prices]) => [
    place,
    Object.fromEntries(Object.entries(prices).filter(([key]) => !keys.includes(key))),
  ])
  minCache.set('seenPrices', Object.fromEntries(places))
}
