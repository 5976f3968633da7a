import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { getReleasePage, type CmsModule } from '@/api/cms'
import { CmsPageType } from '@/api/codes/page'
import type { Id } from '@/api/types'
import { useRetry } from '@/hooks'
import { nextFrame } from '@/kit/next-task'
import { whenIdle } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { refusalTextOf } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'

const loadModules = async (mpId?: Id) =>
  (await getReleasePage({ type: CmsPageType.product, mpId, cityCode: getMapInfo().cityCode })).data?.moduleList

/**
 * Layout of the product page that was loaded last. The next product page is rendered with it at first, since most
 * products have the same layout.
 */
let lastLayout: CmsModule[] | undefined
let isRequested = false

// Loads the layout while the app is idle, so that the first product page can use it, too.
whenIdle(() => {
  if (!isRequested)
    loadModules().then(
      (modules) => (lastLayout ??= modules),
      () => {}, // if this request fails, the product page requests the layout again
    )
})

/** First block of every product page, with the most common settings. It is rendered until the layout has loaded. */
const defaultHead: CmsModule = {
  id: 0,
  pageId: 0,
  templateCode: 'product-info',
  templateVariable: { mode: 2, cradMargin: 24, borderRadius: 20, showCollection: true, showSellPoint: true },
}

/**
 * Returns the layout of the product page: its blocks in the order that the retailer has chosen, with their settings.
 */
export function useProductLayout() {
  const moduleList = shallowRef(lastLayout ?? [defaultHead])
  const isLayoutLoaded = computed(() => moduleList.value[0] !== defaultHead)
  const moduleSettingsOf = (templateCode: string) =>
    moduleList.value.find((module) => module.templateCode === templateCode)?.templateVariable

  /** Message if the layout couldn't be loaded. The page then has only its first block. */
  const layoutFailure = ref('')
  let layoutProductId: Id = ''
  const retry = useRetry(loadLayout)
  const beginRequest = newestOnly()
  async function loadLayout(mpId = layoutProductId) {
    layoutProductId = mpId
    isRequested = true
    const isNewest = beginRequest(getMapInfo().cityCode) // an opening page requests the layout twice, and either response will do
    try {
      const modules = (await loadModules(mpId)) ?? []
      if (!isNewest()) return
      if (JSON.stringify(modules) !== JSON.stringify(moduleList.value)) moduleList.value = modules
      lastLayout = modules
      layoutFailure.value = ''
      retry.stopRetrying()
    } catch (error) {
      if (!isLayoutLoaded.value) layoutFailure.value = refusalTextOf(error) ?? '没有加载完整，请稍后再试'
      retry.scheduleRetry(error)
    }
  }

  return {
    moduleList,
    isLayoutLoaded,
    layoutFailure,
    moduleSettingsOf,
    loadLayout,
    hasBlock: (wanted: string) => moduleList.value.some(({ templateCode }) => templateCode === wanted),
    headSettings: computed(() => moduleSettingsOf('product-info') ?? {}),
    /** Whether the navigation bar covers the top of the pictures. */
    isImmersive: computed(() => moduleSettingsOf('product-info')?.mode === 2),
  }
}

/**
 * Renders the page in steps: pictures, price and name in the first frame, then the bar with the buttons. The other
 * blocks follow as soon as `isSettled` is true, one per frame.
 */
export function useGraduallyRenderedBlocks(moduleList: Ref<CmsModule[]>, isSettled: Ref<boolean>) {
  const isFirstRendered = ref(false)
  void nextFrame().then(() => (isFirstRendered.value = true))

  const count = ref(1)
  watch(
    () => isSettled.value && moduleList.value.length,
    async (all) => {
      while (count.value < Number(all)) {
        await nextFrame()
        count.value++
      }
    },
  )

  const renderedBlocks = computed(() =>
    moduleList.value.filter(
      ({ templateCode }, index) =>
        templateCode === 'product-info' ||
        (isFirstRendered.value && templateCode === 'product-nav-bottom') ||
        (isSettled.value && index < count.value),
    ),
  )
  return { isFirstRendered, renderedBlocks }
}
