import { usePage } from '@/kit/pages'

/**
 * For what opens only after an answer: `const isAwaited = startWaiting()` tells then whether it is still waited for. Who has
 * left the page since, or opened something over it, is led nowhere.
 */
export function useAwaited() {
  const page = usePage()
  return () => {
    const layers = page?.layerCount
    return () => page?.isTop.value !== false && page?.layerCount === layers
  }
}
