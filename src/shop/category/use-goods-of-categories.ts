import type { Category } from '@/api/category'
import type { SearchGoods } from '@/api/search'
import { usePagedList, type PagedList } from '@/hooks'

/** Row of the list: one product of a category. A category without goods has one row without `goods`. */
export interface CategoryEntry {
  id: string
  categoryIndex: number
  goods?: SearchGoods
}

const size = 10

/**
 * Loads the goods of several categories, one category after the other, starting with the one at the index `from`. One
 * page of the list may contain the end of one category and the start of the next.
 */
export function useGoodsOfCategories(
  categories: Category[],
  from: number,
  /** Loads one page of goods for each of these categories. */
  loadGoods: (categories: Category[], page: number, size: number) => Promise<Record<string, SearchGoods[]>>,
  /** Called with the goods that were added to the list, to load their prices. */
  onAdded: (goods: SearchGoods[]) => void,
): PagedList<CategoryEntry> {
  /**
   * Start of each page of the list: the index of a category, and the page of its goods to request next. `idsBefore`
   * shows when a service repeats a page.
   */
  const starts = [{ categoryIndex: from, page: 1, idsBefore: '' }]

  return usePagedList<CategoryEntry>(
    async (number) => {
      let { categoryIndex, page, idsBefore } = starts[number - 1]
      const rows: CategoryEntry[] = []
      let count = 0
      while (count < size && categoryIndex < categories.length) {
        const requested = page > 1 ? [categories[categoryIndex]] : categories.slice(categoryIndex)
        const goodsById = await loadGoods(requested, page, size)
        for (const { id } of requested) {
          const content = (goodsById[id] ?? []).map(({ mpId }) => mpId).join()
          // Some services repeat the last page when there are no more goods.
          const goods = page > 1 && content === idsBefore ? [] : (goodsById[id] ?? [])
          idsBefore = content
          rows.push(...goods.map((goods) => ({ id: `${categoryIndex}/${goods.mpId}`, categoryIndex, goods })))
          if (!goods.length && page === 1) rows.push({ id: `${categoryIndex}/`, categoryIndex })
          count += goods.length
          if (goods.length < size) [categoryIndex, page] = [categoryIndex + 1, 1]
          else page++
          if (count >= size) break
        }
      }
      starts[number] = { categoryIndex, page, idsBefore }
      onAdded(rows.flatMap(({ goods }) => goods ?? []))
      return { data: rows, hasMore: categoryIndex < categories.length }
    },
    { size: 1, loads: 'once' },
  )
}
