/*
 * Connects a product's favourite state on the server with `useToggle`, which shows the member's
 * own changes at once. `load` stores the server's answer together with its product and request
 * time, and `useToggle` decides by that time whether the answer or a later change is shown.
 * `toggleFavorite` reports to the shopper and to tracking only what the server has accepted.
 */
import { shallowRef } from 'vue'
import { favoriteProductGet } from '@/api/favorite'
import type { Id } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { newestOnly } from '@/utils/newest-only'
import { sameId } from '@/utils/same-id'
import { useToggle } from './use-toggle'

/**
 * Returns whether a product is among the member's favourites, with functions to load and to change this. Call `load`
 * whenever the product is shown again.
 */
export function useFavorite(getProductId: () => Id, track: (event: 'favorite' | 'undo_favorite') => void) {
  const loaded = shallowRef<{ id: Id; isOn?: boolean | number; requestedAt: number }>()
  const beginRequest = newestOnly()
  const favorite = useToggle('product', () => {
    const id = getProductId()
    // An answer for a previously shown product doesn't count. Until the current one is loaded, it
    // is shown as off, unless the member has changed it during this login.
    return loaded.value && sameId(loaded.value.id, id) ? loaded.value : { id, requestedAt: undefined }
  })

  return {
    favorite,
    async load(id = getProductId()) {
      const isNewest = beginRequest()
      // Taken before the request, so that a change made while it runs wins: if requested at 1000
      // and changed at 1200, the change stays visible.
      const requestedAt = Date.now()
      const { data } = await favoriteProductGet({ entityId: id })
      // A slow answer to an earlier call must not replace that of a later one.
      if (isNewest()) loaded.value = { id, isOn: data?.isFavorite, requestedAt }
    },
    async toggleFavorite() {
      const result = await favorite.toggle()
      // Nothing has changed for this call: a guest was sent to the login, the request failed, or
      // an earlier call is still sending and will report the final state.
      if (!result) return
      showToast({ title: result.isOn ? '收藏成功' : '取消收藏成功' })
      track(result.isOn ? 'favorite' : 'undo_favorite')
    },
  }
}
