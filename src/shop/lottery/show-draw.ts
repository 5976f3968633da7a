import { watch } from 'vue'
import type { Page } from '@/kit/pages'

/** Whoever has gone to another page learns what was drawn on the way back. */
export const whenShown = ({ isTop }: Page) =>
  new Promise<void>((resolve) => {
    if (isTop.value) return resolve()
    const stop = watch(isTop, (isShown) => {
      if (!isShown) return
      stop()
      resolve()
    })
  })
