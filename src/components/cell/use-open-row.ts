import { onScopeDispose, shallowRef, watch } from 'vue'

/** Where a row moves: to the left it uncovers its right area. */
export type Side = 'left' | 'right'

/**
 * The one row that is open, until a finger touches anything else. A long list may take the row away meanwhile: it is
 * still open when it comes back.
 */
export function useOpenRow() {
  const open = shallowRef<{ key: unknown; side: Side }>()
  const touchElsewhere = ({ target }: Event) => {
    if (!(target as Element).closest('.swipe--open')) open.value = undefined
  }
  const ignore = () => document.removeEventListener('pointerdown', touchElsewhere, true)
  watch(open, (now) => (now ? document.addEventListener('pointerdown', touchElsewhere, true) : ignore()))
  onScopeDispose(ignore)
  return open
}
