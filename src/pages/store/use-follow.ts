import { favoriteStoreAdd, favoriteStoreDelete } from '@/api/member'
import type { StoreDetail } from '@/api/store'
import { type ShownRecord, useAction } from '@/hooks'
import { useAppStore } from '@/store/modules/app'

/** Follows the store that a page shows, or no longer. */
export function useFollow(record: ShownRecord<StoreDetail>) {
  const { run: follow, isBusy } = useAction(async () => {
    const { storeId, orgId = storeId, isFavorite, favoriteNum = 0 } = record.data!
    if (isFavorite) await favoriteStoreDelete({ entityIds: [orgId] })
    else {
      await favoriteStoreAdd({ entityId: orgId })
      void useAppStore().userBehaviorTrack({ store_id: orgId, ev: 'focus_store' })
    }
    record.data = { ...record.data!, isFavorite: !isFavorite, favoriteNum: favoriteNum + (isFavorite ? -1 : 1) }
  })
  return { follow, isBusy }
}
