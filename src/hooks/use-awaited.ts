import { usePage } from '@/kit/pages'

/**
 * Tells whether a popup or page may still open after a slow response. Call `const isAwaited = startWaiting()` before
 * the request, and `if (!isAwaited()) return` after it: the shopper may have left the page meanwhile, or opened
 * something else over it.
 */
export function useAwaited() {
  const page = usePage()
  return () => {
    const layers = page?.layerCount
    return () => page?.isTop.value !== false && page?.layerCount === layers
  }
}
