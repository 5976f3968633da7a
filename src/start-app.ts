import { watch } from 'vue'
import { onAppVisibility } from '@/kit/app-visibility'
import { fetchGlyphs } from '@/components/icons'
import { onBackKey } from '@/kit/back-key'
import { removeFirstScreen } from '@/kit/first-screen'
import { fetchWithRetry, getNetworkType, announceNetworkReturn, onNetworkChange } from '@/kit/network'
import { nextTask } from '@/kit/next-task'
import { fetchLikelyPages, router, whenIdle } from '@/kit/pages'
import { Capacitor } from '@/kit/shell'
import { setLightStatusBarIcons } from '@/kit/system-bars'
import Index from '@/pages/main/index.vue'
import Preload from '@/pages/main/preload.vue'
import { openFirstPage } from '@/router'
import { loadSettings } from '@/router/gate'
import { mainPages } from '@/router/pages'
import { useAppStore } from '@/store/modules/app'
import { useTabbarStore } from '@/store/modules/tabbar'
import { minCache } from '@/utils/min-cache'
import { offOnlineTime, onOnlineTime } from '@/utils/online-time'
import { onLoginExpired } from '@/utils/request/min-request'
import { publishedRequest } from '@/utils/request/published-request'
import { guidActivityPlatform } from '@/utils/platform'
import { defaultPosition } from '@/utils/settings'
import { userBehaviorTrackAjax } from '@/utils/track'

/**
 * The home page and the splash page are part of the app's first script. As files of their own they would cost another
 * round trip, which is long on slow networks.
 */
for (const [name, page] of Object.entries({ Index, Preload })) {
  mainPages.find((record) => record.name === name)!.load = () => nextTask().then(() => ({ default: page }))
}

/** Parts of the app for other code, such as the shop pages in a web view and the browser stories. */
const utils = { minCache, router, guidActivityPlatform, minRequest: publishedRequest }
declare global {
  interface Window {
    /** Available as soon as the app has started. */
    $utils: typeof utils
  }
}

export function startApp(): void {
  window.$utils = utils
  useTabbarStore().initData()
  onLoginExpired(async (...args) => {
    const { handleExpiredLogin } = await fetchWithRetry(() => import('@/router/expired-login'))
    handleExpiredLogin(...args)
  })
  void watchNetwork()
  void onBackKey(() => router.pressBack() || (router.currentRoute.name !== 'Index' && !!router.pushTab('Index')))
  handleLaunch()
  handleForeground()
  onAppVisibility((isShown) => (isShown ? handleForeground() : handleBackground()))
  watch(hasDarkTop, updateStatusBarIcons)
  void nextTask().then(openFirstPage)
  watch(
    () => router.currentRoute.name,
    (name) => {
      if (name === 'Index') fetchLikelyPages()
      // Removes the first screen. The home page removes it itself, and the splash page is followed by the home page.
      if (name && name !== 'Preload' && name !== 'Index') void removeFirstScreen()
    },
  )
  const hasSettings = !!minCache.get('appInfo')
  whenIdle(() => {
    void fetchGlyphs()
    void fetchWithRetry(() => import('./after-start')).then(({ installGlobalHandlers }) => installGlobalHandlers())
    // Requests the settings again, since those from the cache may be out of date, and the first request may have
    // failed. Repeats the request while there are no settings.
    if (hasSettings || !minCache.get('appInfo')) void loadSettings().then(retryLoadingSettings)
  })
}

/**
 * Repeats the request for the app's settings until it succeeds. Only the settings tell whether the app belongs to a
 * single store, which has a home page of its own.
 */
async function retryLoadingSettings() {
  if (minCache.get('appInfo')) return
  const { runWithBackgroundRetries } = await fetchWithRetry(() => import('@/utils/background-retries'))
  await runWithBackgroundRetries(useAppStore().getAppBaseInfo).catch(() => {})
}

async function watchNetwork() {
  onNetworkChange((change) => {
    console.log('network', change)
    minCache.set('networkType', change.networkType)
    if (change.isConnected) void announceNetworkReturn()
  })
  minCache.set('networkType', await getNetworkType())
}

function handleLaunch() {
  // Keeps the URL's query, which may contain a link. The first page removes the query, but a reload must still find the
  // link until it was followed.
  const search = (sessionStorage.link = location.search || sessionStorage.link || '')
  if (Capacitor.isNativePlatform() || search)
    void fetchWithRetry(() => import('./follow-links')).then(({ followLinks }) => followLinks(search))
  const theme = minCache.get('theme')
  useAppStore().setAppNightMode(typeof theme === 'string' ? theme === 'true' : !!theme)
  trackWhenIdle('app_open')
  // Sets the default position only if there is none, so that a restart keeps the place that the shopper has chosen.
  if (!minCache.get('position')) minCache.set('position', defaultPosition)
  if (!minCache.get('location')) minCache.set('location', defaultPosition)
}

/** Reports how the app is used, once the app has nothing more important to do. */
const trackWhenIdle = (ev: string) => whenIdle(() => userBehaviorTrackAjax({ ev }))

const hasDarkTop = () => useAppStore().nightMode || !!router.pages.at(-1)?.hasDarkTop.value
const updateStatusBarIcons = () => void setLightStatusBarIcons(hasDarkTop()).catch(console.error)

function handleForeground() {
  updateStatusBarIcons() // the phone may have switched to night mode meanwhile
  onOnlineTime()
  trackWhenIdle('app_resume')
}

function handleBackground() {
  offOnlineTime()
  userBehaviorTrackAjax({ ev: 'app_sleep' })
}
