import { onScopeDispose, ref } from 'vue'

/** How much of the page's foot the phone's keyboard hides, in px; 0 where the whole page makes room for it. */
export function useKeyboardHeight() {
  const height = ref(0)
  const view = window.visualViewport
  function measure() {
    if (view) height.value = Math.max(0, Math.round(window.innerHeight - view.height - view.offsetTop))
  }
  view?.addEventListener('resize', measure)
  view?.addEventListener('scroll', measure)
  onScopeDispose(() => {
    view?.removeEventListener('resize', measure)
    view?.removeEventListener('scroll', measure)
  })
  return height
}
