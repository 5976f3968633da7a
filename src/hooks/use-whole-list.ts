import { onShow } from '@/kit/pages'
import { tellFailure } from '@/utils/failures'
import { type PagedList, usePagedList } from './use-paged-list'

/** Shows the rows as they will be, and takes that back when the server refuses. */
export async function changeRows<Row extends object>(list: PagedList<Row>, rows: Row[], save: () => Promise<unknown>) {
  const before = list.items
  list.items = rows
  try {
    await save()
    await list.reload()
  } catch (error) {
    list.items = before
    tellFailure(error)
  }
}

/**
 * The member's own records, which the server gives all at once. They are asked for whenever the page shows, since
 * the page above may have changed them.
 */
export function useWholeList<Row extends { id?: unknown }>(load: () => Promise<{ data: Row[] | null }>) {
  const list = usePagedList<Row>(
    async () => {
      const { data } = await load()
      return { data, hasMore: false }
    },
    { key: 'id', auto: false },
  )
  onShow(list.reload)

  return { list, change: (rows: Row[], save: () => Promise<unknown>) => changeRows(list, rows, save) }
}
