import { watch } from 'vue'
import { router } from './router'

/** Returns the scrolling element in the middle of the window's width, `y` px below the window's top. */
function scrollerAt(y = innerHeight / 2) {
  let element = document.elementFromPoint(innerWidth / 2, y) as HTMLElement | null
  while (
    element &&
    !(element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY))
  )
    element = element.parentElement
  return element
}

/** Scrolls the page when the mouse is beside the app's column, where nothing would scroll otherwise. */
function scrollFromBesideApp({ target, deltaY, clientY, ctrlKey }: WheelEvent) {
  if (!ctrlKey && !(target as Element).closest('.app')) scrollerAt(clientY)?.scrollBy(0, deltaY)
}

/**
 * Lets keys such as Page Down scroll the page. Browsers only scroll the area around the focused element, but on a new
 * page, the scrolling area lies inside of that element.
 */
function handleScrollKey({ key, target }: KeyboardEvent) {
  if (!/^( |Page|Home|End|Arrow(Up|Down))/.test(key)) return
  const scroller = (target as Element).matches('body, [tabindex="-1"]:not(button)') && scrollerAt()
  if (!scroller) return
  scroller.tabIndex = -1
  scroller.style.outline = 'none'
  scroller.focus({ preventScroll: true })
}

const { title: shopName } = document

/**
 * Shows the page's title in the browser's tab, and so in its list of visited pages. During a step back, the browser
 * still shows the closed page's address for a while. The title isn't changed until then, or else the list would show
 * the closed page under another page's title.
 */
function showTitleInTab() {
  const page = router.pages.at(-1)
  if (page && !page.record.isEntry && location.hash === `#${page.route.value.fullPath}`)
    document.title = `${page.title.value} - ${shopName}`
}

/** Adds what only desktop browsers need: scrolling by wheel and keys, and the page's title in the tab. */
export function supportDesktopBrowsers() {
  document.addEventListener('wheel', scrollFromBesideApp, { passive: true })
  document.addEventListener('keydown', handleScrollKey)
  watch(() => router.pages.at(-1)?.title.value, showTitleInTab, { immediate: true, flush: 'post' })
  window.addEventListener('popstate', showTitleInTab)
}
