import { noteSearch, type SearchPlace } from '../../world'
import { everything, type Asked } from './find'

/** Whoever has no id of its own gets no history: it would be everybody's. */
export function placeOf({ guid, historyType, storeId }: Asked): SearchPlace | undefined {
  if (!guid || String(guid) === '0') return undefined
  return { guid: String(guid), historyType: Number(historyType ?? 0), storeId: Number(storeId ?? 0) }
}

/** It stands among the words that this phone has looked for. */
export function keepWord(asked: Asked) {
  const place = placeOf(asked)
  const keyword = String(asked.keyword ?? '').trim()
  if (place && keyword && keyword !== everything && keyword.length <= 50) noteSearch(place, keyword)
}
