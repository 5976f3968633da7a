import { watch } from 'vue'
import { onAppVisibility } from '@/kit/app-life'
import { loadGlyphs } from '@/components/icons'
import { onBackKey } from '@/kit/back-key'
import { endFirstScreen } from '@/kit/first-screen'
import { fetchPart, getNetworkType, heedReturn, onNetworkChange } from '@/kit/network'
import { nextTask } from '@/kit/next-task'
import { fetchLikelyPages, router, whenIdle } from '@/kit/pages'
import { Capacitor } from '@/kit/shell'
import { showLightSigns } from '@/kit/system-bars'
import Index from '@/pages/main/index.vue'
import Preload from '@/pages/main/preload.vue'
import { openFirstPage } from '@/router'
import { askSettings } from '@/router/gate'
import { mainPages } from '@/router/pages'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { useTabbarStore } from '@/store/modules/tabbar'
import { minCache } from '@/utils/min-cache'
import { offOnlineTime, onOnlineTime } from '@/utils/online-time'
import { onLoginEnded } from '@/utils/request/min-request'
import { publishedRequest } from '@/utils/request/published-request'
import { guidActivityPlatform } from '@/utils/platform'
import { defaultPosition } from '@/utils/settings'
import { userBehaviorTrackAjax } from '@/utils/track'

/** What the app opens with comes in its own script: fetched by themselves, they would cost a slow network a round trip. */
for (const [name, page] of Object.entries({ Index, Preload })) {
  mainPages.find((record) => record.name === name)!.load = () => nextTask().then(() => ({ default: page }))
}

/** For what runs beside the app's own modules: pages of the shop in a web view, and the browser stories. */
const utils = { minCache, router, guidActivityPlatform, minRequest: publishedRequest }
declare global {
  interface Window {
    /** From the start of the app on. */
    $utils: typeof utils
  }
}

export function startApp(): void {
  window.$utils = utils
  useTabbarStore().initData()
  onLoginEnded(async (...asked) => {
    const { heedEndedLogin } = await fetchPart(() => import('@/router/ended-login'))
    heedEndedLogin(...asked)
  })
  void followNetwork()
  void onBackKey(() => router.pressBack() || (router.currentRoute.name !== 'Index' && !!router.pushTab('Index')))
  launch()
  show()
  onAppVisibility((isShown) => (isShown ? show() : hide()))
  watch(hasDarkTop, suitSigns)
  void nextTask().then(openFirstPage)
  watch(
    () => router.currentRoute.name,
    (name) => {
      if (name === 'Index') fetchLikelyPages()
      // The splash and the home page take its place by themselves.
      if (name && name !== 'Preload' && name !== 'Index') void endFirstScreen()
    },
  )
  const hasSettings = !!minCache.get('appInfo')
  whenIdle(() => {
    void loadGlyphs()
    void fetchPart(() => import('./after-start')).then(({ attend }) => attend())
    // The gate takes the settings from the cache; the retailer may have changed them since.
    if (hasSettings || !minCache.get('appInfo')) void askSettings().then(insistOnSettings)
  })
}

/** A single store has a home page of its own: nothing on that of a market would lead the shopper on. */
async function insistOnSettings() {
  if (minCache.get('appInfo')) return
  const { insist } = await fetchPart(() => import('@/utils/insist'))
  await insist(useAppStore().getAppBaseInfo).catch(() => {})
}

async function followNetwork() {
  onNetworkChange((change) => {
    console.log('network', change)
    minCache.set('networkType', change.networkType)
    if (change.isConnected) void heedReturn()
  })
  minCache.set('networkType', await getNetworkType())
}

function launch() {
  // The first page takes it out of the address: until it was followed, a reload still has to find it.
  const search = (sessionStorage.link = location.search || sessionStorage.link || '')
  if (Capacitor.isNativePlatform() || search)
    void fetchPart(() => import('./follow-links')).then(({ followLinks }) => followLinks(search))
  const theme = minCache.get('theme')
  useAppStore().setAppNightMode(typeof theme === 'string' ? theme === 'true' : !!theme)
  report('app_open')
  // Earlier versions have kept masked numbers as well.
  const mobile = minCache.get('mobile')
  if (mobile) useLoginStore().setMobile(mobile)
  // A restart keeps the place that the shopper chose.
  if (!minCache.get('position')) minCache.set('position', defaultPosition)
  if (!minCache.get('location')) minCache.set('location', defaultPosition)
}

/** The shop comes first. */
const report = (ev: string) => whenIdle(() => userBehaviorTrackAjax({ ev }))

const hasDarkTop = () => useAppStore().nightMode || !!router.pages.at(-1)?.hasDarkTop.value
const suitSigns = () => void showLightSigns(hasDarkTop()).catch(console.error)

function show() {
  suitSigns() // the phone may have changed to its night mode meanwhile
  onOnlineTime()
  report('app_resume')
}

function hide() {
  offOnlineTime()
  userBehaviorTrackAjax({ ev: 'app_sleep' })
}
