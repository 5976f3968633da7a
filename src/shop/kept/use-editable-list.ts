import { computed, ref, watch } from 'vue'
import type { Id } from '@/api/types'
import type { PagedList } from '@/hooks'

/** Lets the member select and delete rows in a list of favourites or of viewed products. */
export function useEditableList<Row extends object>(
  list: PagedList<Row>,
  /** Deletes rows on the server. `keys` are the rows' values in the field `list.key`. */
  deleteOnServer: (keys: Id[]) => Promise<unknown>,
) {
  const rowKeyOf = (row: Row) => row[list.key as keyof Row] as Id
  const isEditing = ref(false)
  const ticked = ref<Id[]>([])
  watch(isEditing, () => (ticked.value = []))
  // Deselects rows that have disappeared from the list, so that they aren't deleted together with the selected rows.
  watch(
    () => list.items,
    (rows) => (ticked.value = rows.map(rowKeyOf).filter((id) => ticked.value.includes(id))),
  )
  const isAllTicked = computed({
    get: () => list.items.length > 0 && ticked.value.length === list.items.length,
    set: (shouldTickAll) => (ticked.value = shouldTickAll ? list.items.map(rowKeyOf) : []),
  })

  function deleteRows(ids: Id[]) {
    const deletedIds = new Set(ids)
    ticked.value = []
    return list.change(
      list.items.filter((row) => !deletedIds.has(rowKeyOf(row))),
      () => deleteOnServer(ids),
    )
  }

  function deleteTickedRows() {
    if (!ticked.value.length) return
    void deleteRows(ticked.value)
    isEditing.value = false
  }

  return { isEditing, ticked, isAllTicked, deleteRows, deleteTickedRows }
}
