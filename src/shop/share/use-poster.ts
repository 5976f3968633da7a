import { onScopeDispose, ref, watch } from 'vue'
import { PosterCanvas, type PosterItem } from '@/utils/picture'

export interface PosterPlan {
  width: number
  height: number
  /** Radius of the corners of the white background. */
  radius?: number
  items: PosterItem[]
  /** Height and upper margin of the preview in rpx. If missing, the preview fills the available space. */
  shown?: { height: number; marginTop: number }
}

/**
 * Draws a poster whenever the plan changes. Returns the url of its picture, which is empty until the poster is ready.
 */
export function usePoster(getPlan: () => PosterPlan | undefined) {
  const picture = ref('')
  const releasePicture = () => URL.revokeObjectURL(picture.value)
  let isUnmounted = false
  onScopeDispose(() => {
    isUnmounted = true
    releasePicture()
  })

  watch(
    getPlan,
    async (plan) => {
      if (!plan) return // keeps the picture while the sheet closes
      releasePicture()
      picture.value = ''
      const { width, height, radius, items } = plan
      const canvas = new PosterCanvas({ width, height, loading: true, background: { color: '#fff', r: radius } })
      const { success, data } = await canvas.createdSharePoster(() => items)
      if (success && !isUnmounted && plan === getPlan()) picture.value = data
      else URL.revokeObjectURL(data) // the shopper has closed the poster or opened another one
    },
    { immediate: true },
  )
  return picture
}
