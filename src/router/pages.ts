import type { PageRecord } from '@/kit/pages'

type Settings = Partial<Pick<PageRecord, 'isTab' | 'isEntry' | 'isStill' | 'pullDown' | 'reachBottomDistance'>> & {
  /** The page's address, where it isn't its directory and file. */
  alias?: string
}
/** Name, file, title. */
export type PageRow = [name: string, file: string, title: string, settings?: Settings]
type PageFiles = Record<string, PageRecord['load']>

/** A page that isn't built yet opens as a plain page with its title and the way back. */
const unbuilt: PageRecord['load'] = () => import('./UnbuiltPage.vue') as ReturnType<PageRecord['load']>

export function pagesOf(directory: string, rows: PageRow[], files: PageFiles): PageRecord[] {
  return rows.map(([name, file, title, { alias, ...settings } = {}]) => ({
    name,
    title,
    path: `/pages/${directory}/${file}`,
    aliasPath: alias ?? `/${directory}/${file}`,
    load: files[`/src/pages/${directory}/${file}.vue`] ?? unbuilt,
    ...settings,
  }))
}

/** The pages that the app may start with; all others follow in a script of their own. */
export const mainPages = pagesOf(
  'main',
  [
    ['Preload', 'preload', '启动页', { alias: '/', isEntry: true }],
    ['Index', 'index', '首页', { alias: '/index', isTab: true, pullDown: true }],
    ['Category', 'category', '分类', { alias: '/category', isTab: true, reachBottomDistance: 400 }],
    ['Community', 'community', '社区', { alias: '/community', isTab: true }],
    ['Cart', 'cart', '购物车', { alias: '/cart', isTab: true }],
    ['Mine', 'mine', '我的', { alias: '/mine', isTab: true, pullDown: true }],
    ['WxSharePage', 'wx-share-page', '分享', { alias: '/wx-share-page' }],
  ],
  import.meta.glob('/src/pages/main/*.vue') as PageFiles,
)
