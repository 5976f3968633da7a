import { onScopeDispose, ref } from 'vue'

/** How much of the page's foot the phone's keyboard hides, in px; 0 where the whole page makes room for it. */
export function useKeyboardHeight() {
  const height = ref(0)
  const view = window.visualViewport
  function measure() {
    if (!view || view.scale > 1.01) return // enlarged with two fingers
    height.value = Math.max(0, Math.round(window.innerHeight - view.height - view.offsetTop))
    if (view.offsetTop) window.scrollTo(0, 0) // iPhones push the whole page up
  }
  view?.addEventListener('resize', measure)
  view?.addEventListener('scroll', measure)
  onScopeDispose(() => {
    view?.removeEventListener('resize', measure)
    view?.removeEventListener('scroll', measure)
  })
  return height
}
