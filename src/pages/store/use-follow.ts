import type { StoreDetail } from '@/api/store'
import type { ShownRecord } from '@/hooks'
import { useToggle } from '@/shop/people/use-toggle'
import { useAppStore } from '@/store/modules/app'

/** Follows the store that a page shows, or no longer. Its own page knows it as an organisation. */
export function useFollow(record: ShownRecord<StoreDetail>, idField: 'storeId' | 'orgId') {
  const fans = useToggle('store', () => {
    const { storeId, isFavorite, favoriteNum, [idField]: id = storeId } = record.data ?? ({} as Partial<StoreDetail>)
    return { id, isOn: isFavorite, count: favoriteNum, askedAt: record.askedAt }
  })
  async function follow() {
    const done = await fans.toggle()
    if (done?.isOn) void useAppStore().userBehaviorTrack({ store_id: done.id, ev: 'focus_store' })
  }
  return { fans, follow }
}
