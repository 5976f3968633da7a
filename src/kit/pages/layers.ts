// Popups, sheets, dialogs and previews are layers over a page. A step back closes the newest layer instead of the page.
import { onScopeDispose, ref, watch } from 'vue'
import { usePage } from './hooks'
import { rememberClosedLayer, rememberViewChange } from './stray-taps'
import type { Layer, Page } from './page'
import { router } from './router'

function addLayer(page: Page | undefined, layer: Layer) {
  rememberViewChange(layer.isModal ? layer.element : undefined, true) // layers without `isModal`, such as keypads, accept quick taps
  page?.layers.add(layer)
  const stopListening = page?.on('backPress', () => layer.close() === false)
  return () => {
    rememberClosedLayer(layer.element)
    page?.layers.delete(layer)
    stopListening?.()
  }
}

interface LayerOptions extends Pick<Layer, 'element' | 'close'> {
  locksScroll?: () => boolean
}

/**
 * Treats a popup, sheet, dialog or preview as a layer over its page, until it closes. The back key closes the newest
 * layer first. The page beneath can't be scrolled, or reached by keyboards and screen readers, unless `locksScroll`
 * returns false when the layer opens. To block taps as well, the layer needs a mask over the page.
 */
export function useLayer(isOpen: () => boolean, { close, locksScroll = () => true, element }: LayerOptions) {
  const page = usePage()
  const zIndex = ref(0)
  let removeLayer: (() => void) | undefined

  function unregisterLayer() {
    removeLayer?.()
    removeLayer = undefined
  }

  function registerLayer() {
    if (!page || removeLayer) return
    zIndex.value = ++page.layerCount
    removeLayer = addLayer(page, { element, isModal: locksScroll(), close })
  }

  watch(isOpen, (open) => (open ? registerLayer() : unregisterLayer()), { immediate: true })
  onScopeDispose(unregisterLayer)
  return { zIndex, overlay: page?.overlay }
}

/**
 * Adds a layer that lies above all pages, such as the dialog of `showAppDialog`. `close` is called by the next step
 * back, or if another page opens. Returns a function that removes the layer.
 */
export function addTopLayer(close: () => void, element?: Layer['element']): () => void {
  const page = router.pages.at(-1)
  const stopWatching = watch(() => router.pages.at(-1), close)
  const removeLayer = addLayer(page, { element, isModal: true, close })
  return () => {
    stopWatching()
    removeLayer()
  }
}
