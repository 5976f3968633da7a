import { onScopeDispose, ref, watch } from 'vue'
import { PosterCanvas, type PosterItem } from '@/utils/picture'

/** What is drawn. */
export interface PosterPlan {
  width: number
  height: number
  /** Of the white ground's corners. */
  radius?: number
  items: PosterItem[]
  /** Of the preview, in rpx. Without it the picture takes the room that there is. */
  shown?: { height: number; marginTop: number }
}

/** The address of the picture that is drawn by the latest plan; empty until it is ready. */
export function usePoster(planOf: () => PosterPlan | undefined) {
  const picture = ref('')
  const drop = () => URL.revokeObjectURL(picture.value)
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    drop()
  })

  watch(
    planOf,
    async (plan) => {
      if (!plan) return // while its sheet leaves, the picture stays
      drop()
      picture.value = ''
      const { width, height, radius, items } = plan
      const canvas = new PosterCanvas({ width, height, loading: true, background: { color: '#fff', r: radius } })
      const { success, data } = await canvas.createdSharePoster(() => items)
      if (success && !isGone && plan === planOf()) picture.value = data
      else URL.revokeObjectURL(data) // the shopper has gone on
    },
    { immediate: true },
  )
  return picture
}
