import { watch } from 'vue'
import type { Page } from '@/kit/pages'

/**
 * Waits until the page is on top. If the shopper has opened another page during a draw, the result is shown after the
 * return.
 */
export const waitUntilPageOnTop = ({ isTop }: Page) =>
  new Promise<void>((resolve) => {
    if (isTop.value) return resolve()
    const stop = watch(isTop, (isShown) => {
      if (!isShown) return
      stop()
      resolve()
    })
  })
