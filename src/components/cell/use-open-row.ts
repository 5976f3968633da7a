import { onScopeDispose, shallowRef, watch } from 'vue'

/** Direction in which a row moves. A row that moves to the left uncovers the buttons at its right. */
export type Side = 'left' | 'right'

/**
 * Returns a ref to the open row, which has been swiped to uncover its buttons. Opening a row closes the one before, and
 * so does a touch anywhere else. The ref holds the row's key, so that a long list can remove the row and render it
 * again, still open.
 */
export function useOpenRow() {
  const openRow = shallowRef<{ key: unknown; side: Side }>()
  const closeOnOutsideTouch = ({ target }: Event) => {
    if (!(target as Element).closest('.swipe--open')) openRow.value = undefined
  }
  const stopListening = () => document.removeEventListener('pointerdown', closeOnOutsideTouch, true)
  watch(openRow, (now) => (now ? document.addEventListener('pointerdown', closeOnOutsideTouch, true) : stopListening()))
  onScopeDispose(stopListening)
  return openRow
}
