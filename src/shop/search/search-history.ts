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

/** Returns the kind of search history that a page uses. Each kind has its own keywords. */
export const historyTypeOf = (pageType: number): number => byPage[pageType] ?? historyTypes.community

/**
 * Returns the id under which the server saves the searches of this phone. Anybody with the id can read these searches.
 * The id is therefore random, and a logout deletes it.
 */
export function searchGuid(): string {
  const known = minCache.get('searchGuid')
  if (known) return known
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  const guid = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  minCache.set('searchGuid', guid)
  return guid
}
