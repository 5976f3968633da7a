import { saveSearch, type SearchHistoryKey } from '../../world'
import { matchAllKeyword, type SearchQuery } from './find'

/**
 * Returns the key under which a phone's searches are saved. `undefined` for a phone without an id, since all such
 * phones would share one history.
 */
export function searchHistoryKeyOf({ guid, historyType, storeId }: SearchQuery): SearchHistoryKey | undefined {
  if (!guid || String(guid) === '0') return undefined
  return { guid: String(guid), historyType: Number(historyType ?? 0), storeId: Number(storeId ?? 0) }
}

export function saveSearchWord(query: SearchQuery) {
  const historyKey = searchHistoryKeyOf(query)
  const keyword = String(query.keyword ?? '').trim()
  if (historyKey && keyword && keyword !== matchAllKeyword && keyword.length <= 50) saveSearch(historyKey, keyword)
}
