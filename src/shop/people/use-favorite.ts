import { shallowRef } from 'vue'
import { favoriteProductGet } from '@/api/favorite'
import type { Id } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { newestOnly } from '@/utils/newest-only'
import { sameId } from '@/utils/same-id'
import { useToggle } from './use-toggle'

/**
 * Returns whether a product is among the member's favourites, with functions to load and to change this. Call `ask`
 * whenever the product is shown again.
 */
export function useFavorite(idOf: () => Id, track: (event: 'favorite' | 'undo_favorite') => void) {
  const known = shallowRef<{ id: Id; isOn?: boolean | number; requestedAt: number }>()
  const begin = newestOnly()
  const favorite = useToggle('product', () => {
    const id = idOf()
    return known.value && sameId(known.value.id, id) ? known.value : { id, requestedAt: undefined }
  })

  return {
    favorite,
    async ask(id = idOf()) {
      const isNewest = begin()
      const requestedAt = Date.now()
      const { data } = await favoriteProductGet({ entityId: id })
      if (isNewest()) known.value = { id, isOn: data?.isFavorite, requestedAt }
    },
    async toggleFavorite() {
      const done = await favorite.toggle()
      if (!done) return
      showToast({ title: done.isOn ? '收藏成功' : '取消收藏成功' })
      track(done.isOn ? 'favorite' : 'undo_favorite')
    },
  }
}
