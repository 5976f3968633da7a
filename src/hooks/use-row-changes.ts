import type { AppEvents } from '@/utils/events'
import { sameId } from '@/utils/same-id'
import { useEventBus } from './use-event-bus'
import type { PagedList } from './use-paged-list'

/**
 * Shows at once in the list what the member does to its records, on this page or on another: a deleted record
 * disappears, and one that is being saved gets its new data. If it can't be saved, it gets its old data back. So these
 * rows are right even if the list can't be reloaded.
 */
export function useRowChanges<Row extends object>(
  kind: AppEvents['deleted' | 'saving']['kind'],
  list: PagedList<Row>,
): void {
  const hasId = (row: Row, id: unknown) => sameId(row[list.key as keyof Row], id)
  useEventBus('deleted', (deleted) => {
    if (deleted.kind !== kind) return
    list.items = list.items.filter((row) => !hasId(row, deleted.id))
    if (list.state === 'loading') void list.reload() // a response that is still on its way contains the deleted row
  })
  useEventBus('saving', ({ kind: savedKind, record, saved }) => {
    if (savedKind !== kind) return
    /** Whether the saved record replaces the row as the default. Each type of address has a default of its own. */
    const losesDefault = (row: Row & { type?: unknown }) => record.isDefault && row.type === record.type
    const before = list.items
    list.items = before.map((row) => {
      if (hasId(row, record.id)) return { ...row, ...record }
      return losesDefault(row) ? { ...row, isDefault: 0 } : row
    })
    const shown = list.items
    saved.catch(() => {
      const changed = [...shown]
      // If a later change fails as well, the list returns to `shown`, which therefore gets the old rows, too.
      for (const rows of [shown, list.items])
        for (const [index, row] of rows.entries()) if (changed.includes(row)) rows[index] = before[changed.indexOf(row)]
    })
  })
}
