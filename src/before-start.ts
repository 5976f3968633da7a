// Runs within index.html while the app's own script is still loading. Chooses the first screen and sends the first
// requests to the back end. The app's request client later uses their responses instead of sending the same requests
// again.
import '@/kit/missing-functions'
import '@/kit/local-storage'
import type { CmsModule } from '@/api/cms'
import { sendEarlyRequest } from '@/kit/early-responses'
import { isReloaded } from '@/kit/is-reloaded'
import { needsPrivacyTerms } from '@/kit/privacy-terms'
import { Capacitor } from '@/kit/shell'
import { restoreStorage } from '@/kit/storage'
import { setLightStatusBarIcons } from '@/kit/system-bars'
import { joinUrl } from '@/utils/join-url'
import { loginCookieText } from '@/utils/login-cookie'
import { ratioInUrl, pictureUrl } from '@/utils/picture-url'
import { queryString } from '@/utils/request/query-string'
import { apiBaseUrl, defaultPosition } from '@/utils/settings'

const { dataset, classList } = document.documentElement
const readCached = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')?.data

function loadEarly(path: string, query: object = {}) {
  const storeId = readCached('store')?.storeId
  const text = queryString({ ...query, ...(storeId && { storeId }) })
  return sendEarlyRequest(`${joinUrl(apiBaseUrl, path)}${text && `?${text}`}`, loginCookieText(readCached))
}

/** Requests the blocks of a page that the retailer has designed. `CmsPageType` lists the types of such pages. */
async function loadPageBlocks(type: number, place: object = {}): Promise<CmsModule[]> {
  const response = await loadEarly('/api/frontapi/cms/page/release/get', { type, terminal: 2, ...place })
  return response?.data?.moduleList ?? []
}

/**
 * Whether requests may be sent this early. They may not in these cases:
 * - The shopper hasn't accepted the privacy terms yet.
 * - The app was switched to another back end (`accessDomain`).
 * - In a browser, the back end is on another host than the page, so that its responses can't be read.
 * - In a browser, the login's cookie is missing and must be renewed first.
 */
function mayRequestEarly() {
  if (readCached('accessDomain') || needsPrivacyTerms()) return false
  const ut = readCached('ut')
  const isOwnHost = new URL(apiBaseUrl).origin === location.origin
  return Capacitor.isNativePlatform() || (isOwnHost && (!ut || document.cookie.includes(`ut=${ut}`)))
}

function sendFirstRequests() {
  const isSingleStore = readCached('appInfo')?.domainMode === 2
  const { cityCode } = readCached('location') ?? readCached('position') ?? defaultPosition
  const launch = dataset.first === 'launch' && loadPageBlocks(21, { cityCode }).then(showLaunchPicture)
  // The banner loads after the launch picture, so that the two don't slow each other down.
  Promise.all([loadPageBlocks(isSingleStore ? 11 : 1, { cityCode }), launch]).then(([modules]) => showBanner(modules))
  loadPageBlocks(isSingleStore ? 27 : 22)
  if (!readCached('appInfo')) loadEarly('/membra-web/frontapi/common/appinfo/get')
  loadEarly('/search/frontapi/hotWord/list', { count: 6, types: [0] })
}

const firstScreenElement = (name: string) => document.querySelector<HTMLElement>(`.first__${name}`)

async function showFirstScreenPicture(name: string, src?: string) {
  const picture = new Image()
  picture.alt = ''
  picture.src = pictureUrl(src, Math.min(innerWidth, 480))
  await new Promise((resolve) => (picture.onload = picture.onerror = resolve))
  if (picture.naturalWidth) firstScreenElement(name)?.append(picture)
}

const showLaunchPicture = ([module]: CmsModule[]) =>
  showFirstScreenPicture('launch', module?.templateVariable?.data?.imgSrc)

/**
 * Shows the home page's first banner exactly where the page will show it. Works only if the page begins with a banner.
 */
function showBanner(modules: CmsModule[]) {
  const first = modules.find(({ templateCode }) => templateCode !== 'suspension')
  if (first?.templateCode !== 'swiper') return
  const { list, marginTop, pageMargin, imgRadius } = first.templateVariable
  const src = list?.[0]?.imgSrc
  const style = { '--top': marginTop, '--side': pageMargin, '--radius': imgRadius, '--ratio': ratioInUrl(src) ?? 2 }
  for (const [name, value] of Object.entries(style))
    firstScreenElement('picture')?.style.setProperty(name, String(Number(value) || 0))
  showFirstScreenPicture('picture', src)
}

function prepareFirstScreen() {
  // Switches off the zoom that iPhones start by themselves when a small field gets the focus. Shoppers can still zoom
  // with two fingers there. Android gets no `maximum-scale`, which would stop the zoom with two fingers, too.
  if (CSS.supports('-webkit-touch-callout', 'none'))
    document.querySelector<HTMLMetaElement>('[name=viewport]')!.content += ', maximum-scale=1'
  const isNight = String(readCached('theme')) === 'true'
  classList.toggle('theme--dark', isNight)
  if (isNight) void setLightStatusBarIcons(true)
  const isStart = /^(#\/?)?$/.test(location.hash)
  if (isStart || location.hash === '#/index') {
    dataset.first = isStart && !readCached('launchFlag') ? 'launch' : 'home'
    if (mayRequestEarly()) sendFirstRequests()
  }
  // Shows a dark first screen before live streams, since their pages are dark.
  else if (/^#\/(pages\/)?live(stream|\/stream|\/back)\b/.test(location.hash)) dataset.first = 'live'
  // Hides the phone's splash screen at once. Waiting for the page's first frame would never end, since phones draw
  // nothing beneath the splash screen.
  if (Capacitor.isNativePlatform()) void Capacitor.nativePromise('SplashScreen', 'hide')
}

/**
 * Reloads the page if the app's own script can't be loaded. After an update, an older copy of this page asks for a
 * script that no longer exists. If the page was already reloaded, another reload wouldn't help.
 */
function reloadIfScriptMissing({ target }: Event) {
  if ((target as HTMLScriptElement).type === 'module' && !isReloaded()) location.reload()
}
window.addEventListener('error', reloadIfScriptMissing, true)

void restoreStorage().then(prepareFirstScreen)
