import { computed, ref, watch } from 'vue'
import type { Id } from '@/api/types'
import type { PagedList } from '@/hooks'

/**
 * What a member keeps: favourites, or products that they looked at. While the list is being edited, rows are ticked to go
 * together.
 */
export function useKeptList<Row extends object>(
  list: PagedList<Row>,
  /** Takes what the list's key tells of the rows. */
  remove: (keys: Id[]) => Promise<unknown>,
) {
  const idOf = (row: Row) => row[list.key as keyof Row] as Id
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

  return { isEditing, ticked, isAll, drop, dropTicked }
}
