import { onShow } from '@/kit/pages'

/** The first time the shopper waits for the cart; later it comes after the slide has ended. */
export function refreshAtShow(refresh: () => unknown): void {
  let delay = 0
  onShow(() => {
    setTimeout(refresh, delay)
    delay = 500
  })
}
