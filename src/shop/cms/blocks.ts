import { shallowReactive, type Component } from 'vue'
import type { CmsModule } from '@/api/cms'

/**
 * Names of the blocks that render a page's modules, by the module's template code. For example, `Title` is the
 * component in `exampleTemplateTitle.vue`.
 */
const blockNames: Record<string, string> = {
  'nav-bar': 'NavBar',
  search: 'Search',
  title: 'Title',
  text: 'Text',
  bulletin: 'Bulletin',
  gap: 'Gap',
  swiper: 'Swiper',
  'single-image': 'SingleImage',
  'img-map': 'ImgMap',
  'magic-cube-image': 'MagicCubeImage',
  video: 'Video',
  'advertising-swiper': 'AdvertisingSwiper',
  suspension: 'Suspension',
  'img-text-nav': 'ImgTextNav',
  'count-down': 'CountDown',
  goods: 'Goods',
  'goods-sort': 'Goods',
  'goods-recommend': 'Goods',
  'goods-setting': 'GoodsSetting',
  store: 'Store',
  'store-recommend': 'StoreRecommend',
  coupon: 'Coupon',
  live: 'Live',
  tabs: 'Tabs',
}

/** Whether the app has a block that can render this module. */
export const isDrawable = (module?: CmsModule): boolean => Object.hasOwn(blockNames, module?.templateCode ?? '')

const loading = new Map<string, Promise<void>>()
const loaded = shallowReactive(new Map<string, Component>())

/** Returns the component for a template code. Returns `undefined` until its code has loaded. */
export const findBlock = (templateCode: string): Component | undefined => loaded.get(templateCode)

export function fetchBlock(templateCode: string): Promise<void> {
  if (!loading.has(templateCode)) loading.set(templateCode, fetchBlockComponent(templateCode))
  return loading.get(templateCode)!
}

async function fetchBlockComponent(templateCode: string) {
  try {
    // All blocks are in one file. Otherwise, a page with ten kinds of blocks would have to wait for some thirty small
    // files.
    const { blockFiles } = await import('./block-files')
    const file = blockFiles[`./exampleTemplate${blockNames[templateCode]}.vue`]
    if (file) loaded.set(templateCode, file.default)
    else console.warn(`No block renders "${templateCode}"`)
  } catch (error) {
    console.error('cms block', templateCode, error)
    loading.delete(templateCode) // the next page with this block tries again
  }
}

/**
 * Loads the components for all modules of a page, so that they appear together. Rejects if the code can't be loaded.
 */
export async function fetchBlocks(modules: CmsModule[]): Promise<void> {
  await import('./block-files')
  const inTabs = modules
    .flatMap(({ templateVariable }) => templateVariable?.tabs ?? [])
    .flatMap((tab) => tab.modules ?? [])
  await Promise.all([...modules, ...inTabs].map(({ templateCode }) => fetchBlock(templateCode)))
}
