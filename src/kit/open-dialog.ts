import { createApp, type Component } from 'vue'
import { router } from './pages'

/**
 * Draws a component above all pages until it emits `answer`, and resolves with what it answered. The back key closes it
 * without an answer.
 */
export function openDialog<Answer>(component: Component, props: object = {}): Promise<Answer | undefined> {
  return new Promise((resolve) => {
    const place = document.body.appendChild(document.createElement('div'))
    const dialog = createApp(component, { ...props, onAnswer: close })
    const stopListening = router.pages.at(-1)?.on('backPress', () => {
      close()
      return false
    })
    function close(answer?: Answer) {
      stopListening?.()
      dialog.unmount()
      place.remove()
      resolve(answer)
    }
    dialog.mount(place)
  })
}
