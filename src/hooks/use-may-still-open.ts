import { usePage } from '@/kit/pages'

/**
 * Tells whether a popup or page may still open after a slow response. The shopper may have left the page meanwhile, or
 * opened something else over it.
 *
 *   const beginOpening = useMayStillOpen()
 *   async function openCoupons() {
 *     const mayStillOpen = beginOpening()
 *     await loadCoupons()
 *     if (mayStillOpen()) isOpen.value = true
 *   }
 */
export function useMayStillOpen() {
  const page = usePage()
  return () => {
    const layers = page?.layerCount
    return () => page?.isTop.value !== false && page?.layerCount === layers
  }
}
