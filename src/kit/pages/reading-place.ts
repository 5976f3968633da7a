import { watch } from 'vue'
import type { Page } from './page'
import { router, slideTime } from './router'

/** Who has pages read aloud starts a new one at its title, and goes on where they left the one that they return to. */
export function keepReadingPlace() {
  const left = new WeakMap<Page, HTMLElement>()

  function takeFocus(page: Page) {
    const root = page.scroller.value?.parentElement
    // What the page or a layer over it wants to focus comes first.
    if (!root || page !== router.pages.at(-1) || document.activeElement !== document.body) return
    root.tabIndex = -1
    root.ariaLabel = page.record.title
    const place = left.get(page)
    // A field would bring the keyboard back with it.
    const isThere = place?.isConnected && !place.matches('body, input, textarea')
    ;(isThere ? place : root).focus({ preventScroll: true })
  }

  watch(
    () => router.pages.at(-1),
    (page, before) => {
      if (before) {
        const place = document.activeElement as HTMLElement
        left.set(before, place)
        place.blur()
      }
      if (page) setTimeout(takeFocus, 2 * slideTime, page) // on a slow network the first one is still to come
    },
    { immediate: true, flush: 'sync' }, // while the page beneath still has its focus
  )
}
