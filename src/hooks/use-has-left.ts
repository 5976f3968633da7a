import { onScopeDispose } from 'vue'
import { usePage } from '@/kit/pages'

/**
 * Returns a function that tells whether the shopper has left the page or closed this component. Call it after a wait
 * and before the next step, such as a request that would change something. A page that is only covered by another one
 * isn't left.
 *
 *   const hasLeft = useHasLeft()
 *   await saveNote()
 *   if (hasLeft()) return
 *   await placeOrder()
 */
export function useHasLeft() {
  const page = usePage()
  let isUnmounted = false
  onScopeDispose(() => (isUnmounted = true))
  return () => isUnmounted || !!page?.isClosed
}
