import { nextTick, onScopeDispose, ref, watch, type Ref } from 'vue'
import { usePage } from './hooks'
import { noteNewSight } from './late-taps'
import { router } from './router'

interface LayerOptions {
  /** Closes the layer when the shopper presses back; false when it isn't the shopper's to close. */
  close?: () => boolean | void
  /** Whether the page beneath must stand still, out of reach for finger and keyboard. */
  locksScroll?: () => boolean
  /** The layer's element: takes the focus while the page stands still. */
  element?: Ref<HTMLElement | null>
}

/**
 * Everything that lies over a page (popup, sheet, dialog, preview) is a layer of that page: newest on top, the page
 * stands still beneath, and the back key closes the newest first. Whatever takes the layer away releases all of it.
 */
export function useLayer(isOpen: () => boolean, { close, locksScroll, element }: LayerOptions = {}) {
  const page = usePage()
  const zIndex = ref(0)
  let release: (() => void) | undefined

  function enter() {
    if (!page || release) return
    noteNewSight(element)
    zIndex.value = ++page.layerCount
    const unlock = (locksScroll?.() ?? true) ? lock() : undefined
    const stopListening = page.on('backPress', () => {
      if (close && close() !== false) return false
    })
    release = () => {
      release = undefined
      noteNewSight()
      unlock?.()
      stopListening()
    }
  }

  function lock() {
    const unlock = page!.lockScroll()
    const opener = document.activeElement as HTMLElement | null
    const hasFocus = () => !!element?.value?.contains(document.activeElement)
    const takeFocus = () => hasFocus() || element?.value?.focus({ preventScroll: true })
    const keepFocus = (event: FocusEvent) => {
      if (page!.scroller.value?.contains(event.target as Node)) takeFocus()
    }
    void nextTick(takeFocus)
    document.addEventListener('focusin', keepFocus)
    return () => {
      unlock()
      document.removeEventListener('focusin', keepFocus)
      if (hasFocus()) opener?.focus?.({ preventScroll: true })
    }
  }

  watch(isOpen, (open) => (open ? enter() : release?.()), { immediate: true })
  onScopeDispose(() => release?.())
  return { zIndex, overlay: page?.overlay }
}

/**
 * For what lies above all pages: the next step back closes it, and leaves the page on top where it is. So does another page
 * that opens, as by a link from a chat.
 */
export function coverPage(close: () => void, layer?: { readonly value: Element | null }): () => void {
  noteNewSight(layer)
  const page = router.pages.at(-1)
  const stopWatching = watch(() => router.pages.at(-1), close)
  const unlock = page?.lockScroll()
  const stopListening = page?.on('backPress', () => {
    close()
    return false
  })
  return () => {
    stopWatching()
    unlock?.()
    stopListening?.()
  }
}
