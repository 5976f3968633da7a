// Runs within index.html, while the app's own script is still on its way: chooses the first screen and asks the back end
// the first questions. The request client takes over the answers to those that it would have asked itself.
import '@/kit/missing-functions'
import '@/kit/local-storage'
import type { CmsModule } from '@/api/cms'
import { askEarly } from '@/kit/early-answers'
import { isReloaded } from '@/kit/is-reloaded'
import { needsPrivacyTerms } from '@/kit/privacy-terms'
import { Capacitor } from '@/kit/shell'
import { restoreStorage } from '@/kit/storage'
import { showLightSigns } from '@/kit/system-bars'
import { joinUrl } from '@/utils/join-url'
import { loginCookie } from '@/utils/login-cookie'
import { addressRatio, pictureAddress } from '@/utils/picture-address'
import { queryString } from '@/utils/request/query-string'
import { apiBaseUrl, defaultPosition } from '@/utils/settings'

const { dataset, classList } = document.documentElement
const cached = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')?.data

function ask(path: string, query: object = {}) {
  const storeId = cached('store')?.storeId
  const text = queryString({ ...query, ...(storeId && { storeId }) })
  return askEarly(`${joinUrl(apiBaseUrl, path)}${text && `?${text}`}`, loginCookie(cached))
}

async function askPage(type: number, place: object = {}): Promise<CmsModule[]> {
  const reply = await ask('/api/frontapi/cms/page/release/get', { type, terminal: 2, ...place })
  return reply?.data?.moduleList ?? []
}

/** In a browser a login without its cookie has to be renewed first, and another host's answers can't be read. */
function mayAsk() {
  if (cached('accessDomain') || needsPrivacyTerms()) return false
  const ut = cached('ut')
  const isOwnHost = new URL(apiBaseUrl).origin === location.origin
  return Capacitor.isNativePlatform() || (isOwnHost && (!ut || document.cookie.includes(`ut=${ut}`)))
}

function askFirstQuestions() {
  const isSingleStore = cached('appInfo')?.domainMode === 2
  const { cityCode } = cached('location') ?? cached('position') ?? defaultPosition
  const launch = dataset.first === 'launch' && askPage(21, { cityCode }).then(showLaunchPicture)
  // The banner waits for the launch picture: on a slow network they would share the line.
  Promise.all([askPage(isSingleStore ? 11 : 1, { cityCode }), launch]).then(([modules]) => showBanner(modules))
  askPage(isSingleStore ? 27 : 22)
  if (!cached('appInfo')) ask('/membra-web/frontapi/common/appinfo/get')
  ask('/search/frontapi/hotWord/list', { count: 6, types: [0] })
}

const place = (name: string) => document.querySelector<HTMLElement>(`.first__${name}`)

async function showPicture(name: string, src?: string) {
  const picture = new Image()
  picture.alt = ''
  picture.src = pictureAddress(src, Math.min(innerWidth, 480))
  await new Promise((resolve) => (picture.onload = picture.onerror = resolve))
  if (picture.naturalWidth) place(name)?.append(picture)
}

const showLaunchPicture = ([module]: CmsModule[]) => showPicture('launch', module?.templateVariable?.data?.imgSrc)

/** In the very place that the block will have: only where the page begins with it. */
function showBanner(modules: CmsModule[]) {
  const first = modules.find(({ templateCode }) => templateCode !== 'suspension')
  if (first?.templateCode !== 'swiper') return
  const { list, marginTop, pageMargin, imgRadius } = first.templateVariable
  const src = list?.[0]?.imgSrc
  const look = { '--top': marginTop, '--side': pageMargin, '--radius': imgRadius, '--ratio': addressRatio(src) ?? 2 }
  for (const [name, value] of Object.entries(look))
    place('picture')?.style.setProperty(name, String(Number(value) || 0))
  showPicture('picture', src)
}

function start() {
  // Lets people enlarge the page, as iPhones always do. Without it they would enlarge it by themselves around each small field.
  if (CSS.supports('-webkit-touch-callout', 'none'))
    document.querySelector<HTMLMetaElement>('[name=viewport]')!.content += ', maximum-scale=1'
  const isNight = String(cached('theme')) === 'true'
  classList.toggle('theme--dark', isNight)
  if (isNight) void showLightSigns(true)
  const isStart = /^(#\/?)?$/.test(location.hash)
  if (isStart || location.hash === '#/index') {
    dataset.first = isStart && !cached('launchFlag') ? 'launch' : 'home'
    if (mayAsk()) askFirstQuestions()
  }
  // A live is dark from its first moment on.
  else if (/^#\/(pages\/)?live(stream|\/stream|\/back)\b/.test(location.hash)) dataset.first = 'live'
  // The phone's own first picture. Nothing is drawn beneath it, so that to wait for our first frame would be to wait for ever.
  if (Capacitor.isNativePlatform()) void Capacitor.nativePromise('SplashScreen', 'hide')
}

/**
 * After an update the app's own script is gone for whoever has kept this page. Where a reload hasn't helped, another wouldn't
 * either.
 */
function heedLostScript({ target }: Event) {
  if ((target as HTMLScriptElement).type === 'module' && !isReloaded()) location.reload()
}
window.addEventListener('error', heedLostScript, true)

void restoreStorage().then(start)
