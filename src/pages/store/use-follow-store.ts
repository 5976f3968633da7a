import type { StoreDetail } from '@/api/store'
import type { ShownRecord } from '@/hooks'
import { useToggle } from '@/shop/people/use-toggle'
import { useAppStore } from '@/store/modules/app'

/**
 * Manages whether the member follows the store that a page shows. `idField` is the field with the store's id: `orgId`
 * on the page with the store's details.
 */
export function useFollowStore(record: ShownRecord<StoreDetail>, idField: 'storeId' | 'orgId') {
  const followState = useToggle('store', () => {
    const { storeId, isFavorite, favoriteNum, [idField]: id = storeId } = record.data ?? ({} as Partial<StoreDetail>)
    return { id, isOn: isFavorite, count: favoriteNum, requestedAt: record.requestedAt }
  })
  async function toggleFollow() {
    const result = await followState.toggle()
    if (result?.isOn) void useAppStore().userBehaviorTrack({ store_id: result.id, ev: 'focus_store' })
  }
  return { fans: followState, follow: toggleFollow }
}
