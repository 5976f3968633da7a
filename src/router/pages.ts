import type { PageName, PageRecord } from '@/kit/pages'

type Settings = Partial<
  Pick<PageRecord, 'isTab' | 'isEntry' | 'isDark' | 'pullDown' | 'needsLogin' | 'isPlaceless' | 'isLikely'>
> & {
  /** Path in the browser's address bar. If missing, this is the page's folder and file, such as "/my-order/list". */
  alias?: string
}
export type PageRow = [name: string, file: string, title: string, settings?: Settings]
type PageFiles = Record<string, PageRecord['load']>

/**
 * Whether a page is for members only, judged by its name. `needsLogin` in the page's row overrides this, such as for a
 * page on which friends accept a gift.
 */
const isMembersPage = (name: string) => /^my./i.test(name)

export function pageRecordsOf(directory: string, rows: readonly PageRow[], files: PageFiles): PageRecord[] {
  return rows.map(([name, file, title, { alias, ...settings } = {}]) => {
    const load = files[`/src/pages/${directory}/${file}.vue`]
    if (!load) throw new Error(`The page ${name} has no file src/pages/${directory}/${file}.vue`)
    return {
      name: name as PageName,
      title,
      path: `/pages/${directory}/${file}`,
      aliasPath: alias ?? `/${directory}/${file}`,
      needsLogin: isMembersPage(name),
      isPlaceless: /^user./i.test(name),
      load,
      ...settings,
    }
  })
}

const rows = [
  ['Preload', 'preload', '启动页', { alias: '/', isEntry: true }],
  ['Index', 'index', '首页', { alias: '/index', isTab: true, isPlaceless: true, pullDown: true }],
  ['Category', 'category', '分类', { alias: '/category', isTab: true, isLikely: true }],
  ['Community', 'community', '社区', { alias: '/community', isTab: true }],
  ['Cart', 'cart', '购物车', { alias: '/cart', isTab: true, isLikely: true }],
  ['Mine', 'mine', '我的', { alias: '/mine', isTab: true, isPlaceless: true, isLikely: true, pullDown: true }],
  ['WxSharePage', 'wx-share-page', '分享', { alias: '/wx-share-page' }],
] as const satisfies PageRow[]
export type MainPageName = (typeof rows)[number][0]

/** The part of the page table that is there from the start. All other pages are in a script that loads later. */
export const mainPages = pageRecordsOf('main', rows, import.meta.glob('/src/pages/main/*.vue') as PageFiles)
