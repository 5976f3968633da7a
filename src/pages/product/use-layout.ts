import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { getReleasePage, type CmsModule } from '@/api/cms'
import { CmsPageType } from '@/api/codes/page'
import type { Id } from '@/api/types'
import { nextFrame } from '@/kit/next-task'
import { whenIdle } from '@/kit/pages'
import { useRetry } from '@/shop/block/use-retry'
import { getMapInfo } from '@/store/shop'
import { refusalOf } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'

const askLayout = async (mpId?: Id) =>
  (await getReleasePage({ type: CmsPageType.product, mpId, cityCode: getMapInfo().cityCode })).data?.moduleList

/** The next product page most likely looks like the last one, and can be drawn before its own layout has come. */
let lastLayout: CmsModule[] | undefined
let isAsked = false

// This code is fetched while the app is idle: the first product finds its layout, too.
whenIdle(() => {
  if (!isAsked)
    askLayout().then(
      (modules) => (lastLayout ??= modules),
      () => {}, // the page asks again
    )
})

/** What every product page begins with, and how it looks most likely. */
const head: CmsModule = {
  id: 0,
  pageId: 0,
  templateCode: 'product-info',
  templateVariable: { mode: 2, cradMargin: 24, borderRadius: 20, showCollection: true, showSellPoint: true },
}

/** The page's blocks, in the order in which the retailer has laid them out. */
export function useLayout() {
  const moduleList = shallowRef(lastLayout ?? [head])
  const isLayoutKnown = computed(() => moduleList.value[0] !== head)
  const settingsOf = (templateCode: string) =>
    moduleList.value.find((module) => module.templateCode === templateCode)?.templateVariable

  /** Why nothing but the head can be drawn. */
  const layoutFailure = ref('')
  let shownId: Id = ''
  const retry = useRetry(loadLayout)
  const begin = newestOnly()
  async function loadLayout(mpId = shownId) {
    shownId = mpId
    isAsked = true
    const isNewest = begin(getMapInfo().cityCode) // the page asks twice as it opens, and either answer will do
    try {
      const modules = (await askLayout(mpId)) ?? []
      if (!isNewest()) return
      if (JSON.stringify(modules) !== JSON.stringify(moduleList.value)) moduleList.value = modules
      lastLayout = modules
      layoutFailure.value = ''
      retry.rest()
    } catch (error) {
      if (!isLayoutKnown.value) layoutFailure.value = refusalOf(error) ?? '没有加载完整，请稍后再试'
      retry.later(error)
    }
  }

  return {
    moduleList,
    isLayoutKnown,
    layoutFailure,
    settingsOf,
    loadLayout,
    hasBlock: (wanted: string) => moduleList.value.some(({ templateCode }) => templateCode === wanted),
    headSettings: computed(() => settingsOf('product-info') ?? {}),
    /** The navigation bar lies over the pictures. */
    isImmersive: computed(() => settingsOf('product-info')?.mode === 2),
  }
}

/** The first frame draws what is read first: pictures, price and name. The rest follows block by block. */
export function useDrawnBlocks(moduleList: Ref<CmsModule[]>, isSettled: Ref<boolean>) {
  const isFirstDrawn = ref(false)
  void nextFrame().then(() => (isFirstDrawn.value = true))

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

  const drawnBlocks = computed(() =>
    moduleList.value.filter(
      ({ templateCode }, at) =>
        templateCode === 'product-info' ||
        (isFirstDrawn.value && templateCode === 'product-nav-bottom') ||
        (isSettled.value && at < count.value),
    ),
  )
  return { isFirstDrawn, drawnBlocks }
}
