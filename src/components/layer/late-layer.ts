import { h, shallowRef, type Component, type FunctionalComponent } from 'vue'
import { showTapError } from '@/utils/failed-tap'

/**
 * Returns a component that loads the file of a popup when the component is first rendered, even if the popup is still
 * closed. If loading fails after the shopper has opened the popup, an error is shown and the popup closes, so that the
 * next tap tries again.
 */
export function lateLayer<Layer extends Component>(load: () => Promise<{ default: Layer }>): Layer {
  const layer = shallowRef<Layer>()
  let isLoading = false
  let hasFailed = false
  let latestProps: Record<string, any>
  const isClosed = () => (latestProps.visible ?? latestProps.modelValue) === false

  async function loadLayer() {
    isLoading = true
    try {
      layer.value = (await load()).default
    } catch (error) {
      hasFailed = true
      if (isClosed()) return
      showTapError(error)
      for (const listener of ['onUpdate:visible', 'onUpdate:modelValue', 'onClose']) latestProps[listener]?.(false)
    } finally {
      isLoading = false
    }
  }

  const Late: FunctionalComponent<Record<string, any>> = (props, { slots }) => {
    latestProps = props
    if (layer.value) return h(layer.value, props, slots)
    if (!isLoading && !(hasFailed && isClosed())) void loadLayer()
  }
  Late.inheritAttrs = false
  return Late as unknown as Layer
}
