import { shallowReactive, type Component } from 'vue'
import type { CmsModule } from '@/api/cms'

/** Which block draws a module, by the module's template code. A block exists once its file does. */
const blocks: Record<string, string> = {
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

/** Whether a module of a page is one that a block draws. */
export const isDrawable = (module?: CmsModule): boolean => Object.hasOwn(blocks, module?.templateCode ?? '')

const loading = new Map<string, Promise<void>>()
const loaded = shallowReactive(new Map<string, Component>())

/** The block of a template code, as soon as its code is here. */
export const findBlock = (templateCode: string): Component | undefined => loaded.get(templateCode)

export function loadBlock(templateCode: string): Promise<void> {
  if (!loading.has(templateCode)) loading.set(templateCode, load(templateCode))
  return loading.get(templateCode)!
}

async function load(templateCode: string) {
  try {
    // All in one file: a page of ten kinds would otherwise wait for thirty small ones.
    const { files } = await import('./block-files')
    const file = files[`./exampleTemplate${blocks[templateCode]}.vue`]
    if (file) loaded.set(templateCode, file.default)
    else console.warn(`No block draws "${templateCode}"`)
  } catch (error) {
    console.error('cms block', templateCode, error)
    loading.delete(templateCode) // the next page with this block tries again
  }
}

/** Fetches the code of all blocks of a page at once, so that they appear together. Rejects when it can't be had. */
export async function loadBlocks(modules: CmsModule[]): Promise<void> {
  await import('./block-files')
  const inTabs = modules
    .flatMap(({ templateVariable }) => templateVariable?.tabs ?? [])
    .flatMap((tab) => tab.modules ?? [])
  await Promise.all([...modules, ...inTabs].map(({ templateCode }) => loadBlock(templateCode)))
}
