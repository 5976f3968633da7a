import { onScopeDispose } from 'vue'
import { usePage } from '@/kit/pages'

/**
 * Returns a function that tells whether the shopper has left the page or closed this component. Call it after a wait
 * and before the next step, such as a request that sends something: `if (hasLeft()) return`.
 */
export function useHasLeft() {
  const page = usePage()
  let isGone = false
  onScopeDispose(() => (isGone = true))
  return () => isGone || !!page?.isLeft
}
