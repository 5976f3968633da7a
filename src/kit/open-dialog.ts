import { createApp, shallowRef, type Component } from 'vue'
import { addTopLayer } from './pages'

/**
 * Shows a component above all pages until it emits `answer`, and resolves with the emitted value. The back key also
 * closes the component. The result is then `undefined`.
 */
export function openDialog<Answer>(component: Component, props: object = {}): Promise<Answer | undefined> {
  return new Promise((resolve) => {
    const container = document.body.appendChild(document.createElement('div'))
    const dialog = createApp(component, { ...props, onAnswer: close })
    const layer = shallowRef<Element | null>(null)
    const removeTopLayer = addTopLayer(() => close(), layer)
    function close(result?: Answer) {
      removeTopLayer()
      dialog.unmount()
      container.remove()
      resolve(result)
    }
    dialog.mount(container)
    layer.value = container.firstElementChild
  })
}
