import { handleMissingFiles } from '@/kit/missing-files'
import { router } from '@/kit/pages'
import { supportDesktopBrowsers } from '@/kit/pages/desktop'
import { keepFocusInPlace } from '@/kit/pages/keep-focus'
import { findAppPage } from '@/router/open-url'

/**
 * Opens links to the shop's own pages within the app. A link in a text would otherwise open a second shop in a new
 * window.
 */
function openShopLinkInApp(event: MouseEvent) {
  const link = (event.target as Element).closest('a')
  const page = link && findAppPage(link.href)
  if (!page) return
  event.preventDefault()
  void router.push(page)
}

/**
 * Marks the document while the shopper has zoomed in with two fingers. `app.css` then lets them drag the page past its
 * ends.
 */
const updateZoomMark = () =>
  document.documentElement.classList.toggle('is-enlarged', (window.visualViewport?.scale ?? 1) > 1.01)

/**
 * Starts the parts of the app that the first page doesn't need. This file is loaded as soon as the app is idle, since
 * `handleMissingFiles` has to be ready before another file fails to load.
 */
export function installGlobalHandlers(): void {
  handleMissingFiles()
  keepFocusInPlace()
  supportDesktopBrowsers()
  document.addEventListener('click', openShopLinkInApp)
  updateZoomMark()
  window.visualViewport?.addEventListener('resize', updateZoomMark)
}
