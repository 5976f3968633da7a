import { watch } from 'vue'
import { router } from './router'

/** What scrolls in the middle of the window, at this height. */
function scrollerAt(y = innerHeight / 2) {
  let element = document.elementFromPoint(innerWidth / 2, y) as HTMLElement | null
  while (
    element &&
    !(element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY))
  )
    element = element.parentElement
  return element
}

/** Beside the phone's column nothing scrolls by itself. */
function heedWheel({ target, deltaY, clientY, ctrlKey }: WheelEvent) {
  if (!ctrlKey && !(target as Element).closest('.app')) scrollerAt(clientY)?.scrollBy(0, deltaY)
}

/** Browsers scroll around what has the focus. That is the frame of a page or layer at first, with all that scrolls within. */
function heedKey({ key, target }: KeyboardEvent) {
  if (!/^( |Page|Home|End|Arrow(Up|Down))/.test(key)) return
  const scroller = (target as Element).matches('body, [tabindex="-1"]:not(button)') && scrollerAt()
  if (!scroller) return
  scroller.tabIndex = -1
  scroller.style.outline = 'none'
  scroller.focus({ preventScroll: true })
}

const { title: shop } = document

/** In the list of visited pages, too. On the way back the browser shows the old address for a while, which keeps its title. */
function nameTab() {
  const page = router.pages.at(-1)
  if (page && !page.record.isEntry && location.hash === `#${page.route.value.fullPath}`)
    document.title = `${page.title.value} - ${shop}`
}

/** What a browser on a desk has and no phone: a wheel, keys and tabs. */
export function serveDesk() {
  document.addEventListener('wheel', heedWheel, { passive: true })
  document.addEventListener('keydown', heedKey)
  watch(() => router.pages.at(-1)?.title.value, nameTab, { immediate: true, flush: 'post' })
  window.addEventListener('popstate', nameTab)
}
