// After an update, the server no longer has the files of the old version. If shoppers still have that version open, a
// tap may need a missing file, and nothing would happen. This file then reloads the app.
import { reloadAfterUpdate, hasUpdateRemovedFiles } from './reload-after-update'
import { PhoneError } from './failure'
import { showAppDialog, showToast } from './feedback'
import { isReloaded } from './is-reloaded'
import { fetchWithRetry, rememberNetworkLoss } from './network'
import { router } from './pages'
import { Capacitor } from './shell'

/** Whether the app was reloaded less than 30 seconds ago. If files are still missing, another reload wouldn't help. */
const isJustReloaded = () => performance.now() < 30_000 && isReloaded()

let isReloading = false
async function reloadForUpdate(isRetried: boolean) {
  if (isReloading || isJustReloaded()) return
  isReloading = true
  if (router.pages.some(({ hasUnsavedInput }) => hasUnsavedInput.value)) {
    const content = '刷新后才能继续，还没有提交的内容可能要重新填写'
    isReloading = await showAppDialog({ title: '应用已更新', content, confirmText: '刷新' })
    if (isReloading) location.reload()
  } else if (isRetried) location.reload()
  else {
    showToast({ title: '应用已更新，刷新后请重试', mask: true })
    setTimeout(() => location.reload(), 2000)
  }
}

function hasStyles({ sheet }: HTMLLinkElement) {
  try {
    return !!sheet!.cssRules.length
  } catch {
    return false // Chromium throws an error if the stylesheet couldn't be loaded
  }
}

/** Loads the app's main stylesheet again if it is missing. Vite does so only for the styles of pages. */
function fetchMissingStyles() {
  let link = document.querySelector<HTMLLinkElement>('link[rel=stylesheet]')
  if (!link || hasStyles(link)) return // in development, there is no link to a stylesheet
  const replaceStylesheet = () =>
    new Promise((resolve, reject) => {
      const next = Object.assign(link!.cloneNode() as HTMLLinkElement, { onload: resolve, onerror: reject })
      link!.replaceWith(next)
      link = next
    })
  void fetchWithRetry(replaceStylesheet)
}

/**
 * Handles files that can't be loaded while the app is used. If an update has removed them, a tap that needs them
 * reloads the app. Otherwise, the network counts as lost, and the files load again when it is back.
 */
export function handleMissingFiles(): void {
  window.removeEventListener('vite:preloadError', reloadAfterUpdate)
  if (Capacitor.isNativePlatform()) return // the phone app contains all files, so none can be missing
  fetchMissingStyles()

  let taps = 0
  window.addEventListener('click', () => taps++, true)
  /**
   * Pages that couldn't open because their code failed to load, with the number of taps until then. If the number is
   * higher at the next failure, the shopper has tapped "retry" meanwhile.
   */
  const failed = new WeakMap<object, number>()

  window.addEventListener('vite:preloadError', async ({ payload }) => {
    // Turns the error into a `PhoneError`, which callers treat like any lost response.
    Object.assign(Object.setPrototypeOf(payload, PhoneError.prototype), { errMsg: 'import:fail' })

    const isTapped = navigator.userActivation.isActive
    const page = router.pages.at(-1)
    const isPending = !!page && !page.exposed.value
    const isRetried = isPending && taps > (failed.get(page) ?? taps)
    if (isPending && !failed.has(page)) failed.set(page, taps)

    if (!(await hasUpdateRemovedFiles())) rememberNetworkLoss()
    // A page that can't open shows a retry button first. The app is reloaded only if the retry fails, too.
    else if (isTapped && (isRetried || !isPending)) await reloadForUpdate(isRetried)
  })
}
