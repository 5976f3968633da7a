import { computed, ref, watch } from 'vue'
import type { Id } from '@/api/types'
import { type PagedList, usePagedList } from '@/hooks'
import { keepWritten } from '@/shop/block/write-onto'
import { forgetOldPrices } from '@/shop/goods/goods-details'
import { noteFailure } from '@/utils/failures'

interface Options<Row> {
  /** What tells rows apart, and names them to `remove`. */
  key: keyof Row & string
  size?: number
  remove: (ids: Id[]) => Promise<unknown>
  /** Writes onto new rows what only other services know. Until it has come, they keep what they had. */
  complete?: (rows: Row[]) => Promise<unknown>
}

/**
 * What a member keeps: favourites, or products that they looked at. The list is asked for whenever its page shows, since
 * the pages above add to it. While it is being edited, rows are ticked to go together.
 */
export function useKeptList<Row extends object>(
  load: (page: number, size: number) => Promise<{ data?: Row[] | null; total?: number }>,
  { key, size, remove, complete }: Options<Row>,
) {
  const list: PagedList<Row> = usePagedList<Row>(
    async (page, limit) => {
      const { data, total } = await load(page, limit)
      const rows = keepWritten(data ?? [], key, list.items)
      complete?.(rows).catch((error) => noteFailure('kept rows', error))
      return { data: rows, total }
    },
    { key, size },
  )

  watch(
    () => list.state,
    (state) => state === 'failed' && forgetOldPrices(list.items),
  )

  const idOf = (row: Row) => row[key] as Id
  const isEditing = ref(false)
  const ticked = ref<Id[]>([])
  watch(isEditing, () => (ticked.value = []))
  // Rows that are listed no longer must not go with the others.
  watch(
    () => list.items,
    (rows) => (ticked.value = rows.map(idOf).filter((id) => ticked.value.includes(id))),
  )
  const isAll = computed({
    get: () => list.items.length > 0 && ticked.value.length === list.items.length,
    set: (isWanted) => (ticked.value = isWanted ? list.items.map(idOf) : []),
  })

  function drop(ids: Id[]) {
    const gone = new Set(ids)
    ticked.value = []
    return list.change(
      list.items.filter((row) => !gone.has(idOf(row))),
      () => remove(ids),
    )
  }

  function dropTicked() {
    if (!ticked.value.length) return
    void drop(ticked.value)
    isEditing.value = false
  }

  return { list, isEditing, ticked, isAll, drop, dropTicked }
}
