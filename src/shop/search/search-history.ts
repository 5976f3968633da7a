import { searchHistoryTypes, SearchPageType } from '@/api/codes/search'
import { randomId } from '@/kit/random-id'
import { minCache } from '@/utils/min-cache'

const historyTypeByPage: Record<number, number> = {
  [SearchPageType.goods]: searchHistoryTypes.goods,
  [SearchPageType.category]: searchHistoryTypes.goods,
  [SearchPageType.storeWord]: searchHistoryTypes.store,
  [SearchPageType.storeGoods]: searchHistoryTypes.store,
  [SearchPageType.groupGoods]: searchHistoryTypes.promotions,
  [SearchPageType.promotion]: searchHistoryTypes.promotions,
  [SearchPageType.activity]: searchHistoryTypes.promotions,
  [SearchPageType.groupWord]: searchHistoryTypes.promotions,
  [SearchPageType.groups]: searchHistoryTypes.promotions,
  [SearchPageType.points]: searchHistoryTypes.points,
}

/** Returns the kind of search history that a page uses. Each kind has its own keywords. */
export const historyTypeOf = (pageType: number): number => historyTypeByPage[pageType] ?? searchHistoryTypes.community

/**
 * Returns the id under which the server saves the searches of this phone. It is random, and deleted by a logout, since
 * anybody with the id can read the searches.
 */
export function searchGuid(): string {
  const saved = minCache.get('searchGuid')
  if (saved) return saved
  const guid = randomId()
  minCache.set('searchGuid', guid)
  return guid
}
