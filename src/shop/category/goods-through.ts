import type { Category } from '@/api/category'
import type { SearchGoods } from '@/api/search'
import { usePagedList, type PagedList } from '@/hooks'

/** One of the goods of a category, or the word that it has none. */
export interface CategoryEntry {
  id: string
  /** The category's place among all. */
  at: number
  goods?: SearchGoods
}

const size = 10

/**
 * The goods of several categories, one category after the other. Each page of the list goes on where the one before has
 * ended: within a category, then with as many of the next ones as fill it.
 */
export function goodsThrough(
  categories: Category[],
  from: number,
  /** Answers a page of each of these categories. */
  ask: (categories: Category[], page: number, size: number) => Promise<Record<string, SearchGoods[]>>,
  /** Told of the goods that are shown: a category whose turn hasn't come is asked again later. */
  complete: (goods: SearchGoods[]) => void,
): PagedList<CategoryEntry> {
  /** Where each page of the list begins: in which category, with which page of its goods, and which goods came before. */
  const starts = [{ at: from, page: 1, before: '' }]

  return usePagedList<CategoryEntry>(
    async (number) => {
      let { at, page, before } = starts[number - 1]
      const rows: CategoryEntry[] = []
      let count = 0
      while (count < size && at < categories.length) {
        const asked = page > 1 ? [categories[at]] : categories.slice(at)
        const found = await ask(asked, page, size)
        for (const { id } of asked) {
          const content = (found[id] ?? []).map(({ mpId }) => mpId).join()
          // Some services give the last page again and again.
          const goods = page > 1 && content === before ? [] : (found[id] ?? [])
          before = content
          rows.push(...goods.map((goods) => ({ id: `${at}/${goods.mpId}`, at, goods })))
          if (!goods.length && page === 1) rows.push({ id: `${at}/`, at })
          count += goods.length
          if (goods.length < size) [at, page] = [at + 1, 1]
          else page++
          if (count >= size) break
        }
      }
      starts[number] = { at, page, before }
      complete(rows.flatMap(({ goods }) => goods ?? []))
      return { data: rows, hasMore: at < categories.length }
    },
    { size: 1, ask: 'once' },
  )
}
