import { minCache } from '@/utils/min-cache'

/** What a search looks for. Pages hand it on as a number or as its text. */
export const SearchPageType = {
  community: 1,
  goods: 2,
  /** Within a store: by a word, and all that it sells. */
  storeWord: 3,
  storeGoods: 4,
  /** Of one purchase of a neighbourhood. */
  groupGoods: 5,
  promotion: 6,
  activity: 7,
  category: 8,
  /** All goods that the retailer has put into one block of a page. */
  module: 9,
  /** Purchases of neighbourhoods: the goods of one, and all. */
  groupWord: 10,
  groups: 11,
  points: 18,
} as const

const historyTypes: Record<number, number> = { 1: 4, 2: 0, 3: 3, 4: 3, 5: 5, 6: 5, 7: 5, 8: 0, 10: 5, 11: 5, 18: 2 }

/** Each kind of search remembers its own words. */
export const historyTypeOf = (pageType: number): number => historyTypes[pageType] ?? 4

/**
 * Whoever knows it can read what was searched for here: nobody may guess it, and it tells nothing of the phone. A logout
 * forgets it with all else.
 */
export function searchGuid(): string {
  const known = minCache.get('searchGuid')
  if (known) return known
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  const guid = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  minCache.set('searchGuid', guid)
  return guid
}
