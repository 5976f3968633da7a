import { h, shallowRef, type Component, type FunctionalComponent } from 'vue'
import { tellFailedTap } from '@/utils/failed-tap'

/**
 * A layer whose file is fetched when it is first drawn. Where that fails, whoever has opened it is told, and it closes
 * again: the next tap tries anew.
 */
export function lateLayer<Layer extends Component>(load: () => Promise<{ default: Layer }>): Layer {
  const layer = shallowRef<Layer>()
  let isLoading = false
  let hasFailed = false
  let asked: Record<string, any>
  const isClosed = () => (asked.visible ?? asked.modelValue) === false

  async function fetch() {
    isLoading = true
    try {
      layer.value = (await load()).default
    } catch (error) {
      hasFailed = true
      if (isClosed()) return
      tellFailedTap(error)
      for (const listener of ['onUpdate:visible', 'onUpdate:modelValue', 'onClose']) asked[listener]?.(false)
    } finally {
      isLoading = false
    }
  }

  const Late: FunctionalComponent<Record<string, any>> = (props, { slots }) => {
    asked = props
    if (layer.value) return h(layer.value, props, slots)
    if (!isLoading && !(hasFailed && isClosed())) void fetch()
  }
  Late.inheritAttrs = false
  return Late as unknown as Layer
}
