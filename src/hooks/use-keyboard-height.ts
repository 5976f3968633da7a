import { onScopeDispose, ref } from 'vue'

/**
 * Returns the height in px of the page's lower part that the phone's keyboard covers. An input bar at the bottom of the
 * page must move up by this height. The height is 0 if the page itself shrinks to make room for the keyboard.
 */
export function useKeyboardHeight() {
  const height = ref(0)
  const view = window.visualViewport
  function updateHeight() {
    if (!view || view.scale > 1.01) return // after zooming in, the visible area is smaller even without a keyboard
    height.value = Math.max(0, Math.round(window.innerHeight - view.height - view.offsetTop))
    if (view.offsetTop) window.scrollTo(0, 0) // moves the page back down, since iPhones push it up for the keyboard
  }
  view?.addEventListener('resize', updateHeight)
  view?.addEventListener('scroll', updateHeight)
  onScopeDispose(() => {
    view?.removeEventListener('resize', updateHeight)
    view?.removeEventListener('scroll', updateHeight)
  })
  return height
}
