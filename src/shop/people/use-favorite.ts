import { shallowRef } from 'vue'
import { favoriteProductGet } from '@/api/member'
import type { Id } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { useToggle } from './use-toggle'

/** Whether a product is among the member's favourites. `ask` again whenever it comes into sight. */
export function useFavorite(idOf: () => Id, track: (event: 'favorite' | 'undo_favorite') => void) {
  const known = shallowRef<{ id: Id; isOn?: boolean | number; askedAt: number }>()
  const favorite = useToggle('product', () => {
    const id = idOf()
    return known.value?.id === id ? known.value : { id }
  })

  return {
    favorite,
    async ask() {
      const question = { id: idOf(), askedAt: Date.now() }
      const { data } = await favoriteProductGet({ entityId: question.id })
      if (question.id === idOf()) known.value = { ...question, isOn: data?.isFavorite }
    },
    async toggleFavorite() {
      const done = await favorite.toggle()
      if (!done) return
      showToast({ title: done.isOn ? '收藏成功' : '取消收藏成功' })
      track(done.isOn ? 'favorite' : 'undo_favorite')
    },
  }
}
