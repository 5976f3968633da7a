import { historyTypes, SearchPageType } from '@/api/codes/search'
import { minCache } from '@/utils/min-cache'

const byPage: Record<number, number> = {
  [SearchPageType.goods]: historyTypes.goods,
  [SearchPageType.category]: historyTypes.goods,
  [SearchPageType.storeWord]: historyTypes.store,
  [SearchPageType.storeGoods]: historyTypes.store,
  [SearchPageType.groupGoods]: historyTypes.promotions,
  [SearchPageType.promotion]: historyTypes.promotions,
  [SearchPageType.activity]: historyTypes.promotions,
  [SearchPageType.groupWord]: historyTypes.promotions,
  [SearchPageType.groups]: historyTypes.promotions,
  [SearchPageType.points]: historyTypes.points,
}

/** Each kind of search remembers its own words. */
export const historyTypeOf = (pageType: number): number => byPage[pageType] ?? historyTypes.community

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
