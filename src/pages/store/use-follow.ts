import type { StoreDetail } from '@/api/store'
import type { ShownRecord } from '@/hooks'
import { useToggle } from '@/shop/people/use-toggle'
import { useAppStore } from '@/store/modules/app'

/**
 * Manages whether the member follows the store that a page shows. `idField` is the field with the store's id: `orgId`
 * on the page with the store's details.
 */
export function useFollow(record: ShownRecord<StoreDetail>, idField: 'storeId' | 'orgId') {
  const fans = useToggle('store', () => {
    const { storeId, isFavorite, favoriteNum, [idField]: id = storeId } = record.data ?? ({} as Partial<StoreDetail>)
    return { id, isOn: isFavorite, count: favoriteNum, requestedAt: record.requestedAt }
  })
  async function follow() {
    const done = await fans.toggle()
    if (done?.isOn) void useAppStore().userBehaviorTrack({ store_id: done.id, ev: 'focus_store' })
  }
  return { fans, follow }
}
