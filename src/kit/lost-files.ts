import { beginAnew, isOutdated } from './begin-anew'
import { PhoneError } from './failure'
import { showSystemModal, showToast } from './feedback'
import { isReloaded } from './is-reloaded'
import { fetchPart, noteLoss } from './network'
import { router } from './pages'
import { Capacitor } from './shell'

/** Loaded anew just now, and still without its files: once more wouldn't help either. */
const isFresh = () => performance.now() < 30_000 && isReloaded()

let isAsking = false
async function loadAnew(isRetried: boolean) {
  if (isAsking || isFresh()) return
  isAsking = true
  if (router.pages.some(({ isFilled }) => isFilled.value)) {
    const content = '刷新后才能继续，还没有提交的内容可能要重新填写'
    isAsking = await showSystemModal({ title: '应用已更新', content, confirmText: '刷新' })
    if (isAsking) location.reload()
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
    return false // Chromium lets nobody read what never came
  }
}

/** Vite fetches the styles of pages again, but nobody those that the app starts with. */
function fetchOwnStyles() {
  let link = document.querySelector<HTMLLinkElement>('link[rel=stylesheet]')
  if (!link || hasStyles(link)) return // in development there is none
  const load = () =>
    new Promise((resolve, reject) => {
      const next = Object.assign(link!.cloneNode() as HTMLLinkElement, { onload: resolve, onerror: reject })
      link!.replaceWith(next)
      link = next
    })
  void fetchPart(load)
}

/** What the app fetches while it is used may be lost on the way, or gone for good since an update. */
export function heedLostFiles(): void {
  window.removeEventListener('vite:preloadError', beginAnew)
  if (Capacitor.isNativePlatform()) return // the files came with the app
  fetchOwnStyles()

  let taps = 0
  window.addEventListener('click', () => taps++, true)
  /** Pages that are still to come, with how many taps there had been when their first try failed. */
  const failed = new WeakMap<object, number>()

  window.addEventListener('vite:preloadError', async ({ payload }) => {
    // To whoever waits for it, it is like any answer that got lost.
    Object.assign(Object.setPrototypeOf(payload, PhoneError.prototype), { errMsg: 'import:fail' })

    const isTapped = navigator.userActivation.isActive
    const page = router.pages.at(-1)
    const isPending = !!page && !page.exposed.value
    const isRetried = isPending && taps > (failed.get(page) ?? taps)
    if (isPending && !failed.has(page)) failed.set(page, taps)

    if (!(await isOutdated())) noteLoss()
    // A page that is still to come offers another try first.
    else if (isTapped && (isRetried || !isPending)) await loadAnew(isRetried)
  })
}
