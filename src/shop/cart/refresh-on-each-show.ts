import { onShow } from '@/kit/pages'

/**
 * Calls `refresh` whenever the page shows. The first time, it does so at once. Later, it waits 500 ms, until the page
 * has slid in.
 */
export function refreshOnEachShow(refresh: () => unknown): void {
  let delay = 0
  onShow(() => {
    setTimeout(refresh, delay)
    delay = 500
  })
}
