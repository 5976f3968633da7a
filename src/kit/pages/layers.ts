import { onScopeDispose, ref, watch } from 'vue'
import { usePage } from './hooks'
import { noteNewSight } from './late-taps'
import type { Layer, Page } from './page'
import { router } from './router'

/** Lies over the page until the returned function is called. */
function cover(page: Page | undefined, layer: Layer) {
  noteNewSight(layer.isModal ? layer.element : undefined) // menus and keys that leave the page free are what the finger wants next
  page?.layers.add(layer)
  const stopListening = page?.on('backPress', () => layer.close() === false)
  return () => {
    noteNewSight()
    page?.layers.delete(layer)
    stopListening?.()
  }
}

interface LayerOptions extends Pick<Layer, 'element' | 'close'> {
  locksScroll?: () => boolean
}

/**
 * Everything that lies over a page (popup, sheet, dialog, preview) is a layer of that page: newest on top, the page
 * stands still beneath, and the back key closes the newest first. Whatever takes the layer away releases all of it.
 */
export function useLayer(isOpen: () => boolean, { close, locksScroll = () => true, element }: LayerOptions) {
  const page = usePage()
  const zIndex = ref(0)
  let release: (() => void) | undefined

  function leave() {
    release?.()
    release = undefined
  }

  function enter() {
    if (!page || release) return
    zIndex.value = ++page.layerCount
    release = cover(page, { element, isModal: locksScroll(), close })
  }

  watch(isOpen, (open) => (open ? enter() : leave()), { immediate: true })
  onScopeDispose(leave)
  return { zIndex, overlay: page?.overlay }
}

/**
 * For what lies above all pages: the next step back closes it, and leaves the page on top where it is. So does another page
 * that opens, as by a link from a chat.
 */
export function coverPage(close: () => void, element?: Layer['element']): () => void {
  const page = router.pages.at(-1)
  const stopWatching = watch(() => router.pages.at(-1), close)
  const uncover = cover(page, { element, isModal: true, close })
  return () => {
    stopWatching()
    uncover()
  }
}
