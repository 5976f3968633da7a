import { searchHistoryTypes } from '@/api/codes/search'
import { dropRows, table } from '../tools/table'

/** Keyword that somebody has searched for on a phone. The newest rows come first. */
export interface SearchHistoryEntry {
  /** Id that the phone has created for itself. Other phones don't know it. */
  guid: string
  /**
   * Part of the shop that was searched: one of `searchHistoryTypes`. 0: goods, 2: points mall, 3: goods of a store, 4:
   * community, 5: promotions.
   */
  historyType: number
  storeId: number
  keyword: string
}
export type SearchHistoryKey = Pick<SearchHistoryEntry, 'guid' | 'historyType' | 'storeId'>

const maxKeywordsPerHistory = 50

export const searchHistoryEntries = table<SearchHistoryEntry>('searches', () => [])

const belongsToHistory = (history: SearchHistoryKey) => (search: SearchHistoryEntry) =>
  search.guid === history.guid && search.historyType === history.historyType && search.storeId === history.storeId

export const searchHistoryOf = (history: SearchHistoryKey): SearchHistoryEntry[] =>
  searchHistoryEntries.filter(belongsToHistory(history))
export const clearSearchHistory = (history: SearchHistoryKey): void =>
  dropRows(searchHistoryEntries, belongsToHistory(history))

const demoKeywords = [
  '草莓 连衣裙 降噪耳机 露营帐篷',
  '牛排 拉杆箱 智能手表 口红',
  '大米 跑步鞋 手机 台灯',
  '咖啡 T恤 充电宝 瑜伽垫',
  '大闸蟹 双肩包 笔记本 四件套',
  '牛奶 牛仔裤 机械键盘 香水',
  '巧克力 衬衫 相机 电动牙刷',
  '龙井茶 大衣 蓝牙音箱 拼图',
  '樱桃 太阳镜 显示器 自行车',
  '月饼 凉鞋 4K电视 玩偶',
].flatMap((line) => line.split(' '))

export const keywordSearchCounts = table<{ keyword: string; count: number; isNew?: boolean }>(
  'searched-words',
  () => demoKeywords.map((keyword, index) => ({ keyword, count: 9860 - index * 217 })),
  { isKept: false },
)

/**
 * Adds a keyword to the phone's search history. A new keyword also counts for the popular keywords, except in the
 * community, where searches aren't about goods.
 */
export function saveSearch(history: SearchHistoryKey, keyword: string): void {
  const isInHistory = belongsToHistory(history)
  const isFirst = !searchHistoryEntries.some((search) => isInHistory(search) && search.keyword === keyword)
  dropRows(searchHistoryEntries, (search) => isInHistory(search) && search.keyword === keyword)
  searchHistoryEntries.unshift({ ...history, keyword })
  const oldest = searchHistoryOf(history)[maxKeywordsPerHistory]
  if (oldest) searchHistoryEntries.splice(searchHistoryEntries.indexOf(oldest), 1)
  if (!isFirst || history.historyType === searchHistoryTypes.community) return
  const word = keywordSearchCounts.find((word) => word.keyword === keyword)
  if (word) word.count++
  else keywordSearchCounts.push({ keyword, count: 1, isNew: true })
}

/** Returns the popular keywords, most frequent first. */
export const popularKeywords = () =>
  keywordSearchCounts.toSorted((a, b) => b.count - a.count).map(({ keyword }) => keyword)
