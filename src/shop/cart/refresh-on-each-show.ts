import { onShow } from '@/kit/pages'

/**
 * Calls `refresh` whenever the page is shown: the first time at once, later after 500 ms, when the page has slid in.
 */
export function refreshOnEachShow(refresh: () => unknown): void {
  let delay = 0
  onShow(() => {
    setTimeout(refresh, delay)
    delay = 500
  })
}
