import { onScopeDispose } from 'vue'
import { usePage } from '@/kit/pages'

/**
 * For what waits for something before it is done: `if (hasLeft()) return`. Whoever has left the page meanwhile, or closed
 * what they had tapped on, has given it up.
 */
export function useHasLeft() {
  const page = usePage()
  let isGone = false
  onScopeDispose(() => (isGone = true))
  return () => isGone || !!page?.isLeft
}
