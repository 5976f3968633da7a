import type { StoreDetail } from '@/api/store'
import type { ShownRecord } from '@/hooks'
import { useToggle } from '@/shop/people/use-toggle'
import { useAppStore } from '@/store/modules/app'

/** Follows the store that a page shows, or no longer. */
export function useFollow(record: ShownRecord<StoreDetail>) {
  const fans = useToggle('store', () => {
    const { storeId, orgId = storeId, isFavorite, favoriteNum } = record.data ?? ({} as Partial<StoreDetail>)
    return { id: orgId, isOn: isFavorite, count: favoriteNum, askedAt: record.askedAt }
  })
  async function follow() {
    const done = await fans.toggle()
    if (done?.isOn) void useAppStore().userBehaviorTrack({ store_id: done.id, ev: 'focus_store' })
  }
  return { fans, follow }
}
