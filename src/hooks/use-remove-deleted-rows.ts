import type { AppEvents } from '@/utils/events'
import { sameId } from '@/utils/same-id'
import { useEventBus } from './use-event-bus'
import type { PagedList } from './use-paged-list'

/**
 * Removes a row from the list when the member deletes its record, on this page or on another. The row disappears even
 * if the list can't be reloaded.
 */
export function useRemoveDeletedRows<Row extends object>(
  kind: AppEvents['deleted']['kind'],
  list: PagedList<Row>,
): void {
  useEventBus('deleted', (deleted) => {
    if (deleted.kind !== kind) return
    list.items = list.items.filter((row) => !sameId(row[list.key as keyof Row], deleted.id))
    if (list.state === 'loading') void list.reload() // a response that is still on its way contains the deleted row
  })
}
