import type { PageName } from '@/kit/pages'

interface NavMoreEntry {
  name: string
  /**
   * Page that the entry opens. "Share" isn't a page: the page with the menu has to handle a tap on this entry itself.
   */
  link: PageName | 'Share'
  icon: string
  /** Whether the page belongs to the tab bar. */
  main: boolean
}

const entries: NavMoreEntry[] = [
  { name: '消息', link: 'MyNewsCenter', icon: 'message', main: false },
  { name: '首页', link: 'Index', icon: 'home', main: true },
  { name: '搜索', link: 'Search', icon: 'search', main: false },
  { name: '购物车', link: 'Cart', icon: 'cart', main: true },
  { name: '我的收藏', link: 'ProductCollection', icon: 'collect', main: false },
  { name: '我的关注', link: 'StoreCollection', icon: 'plus', main: false },
  { name: '浏览足迹', link: 'MyFootprint', icon: 'home', main: false },
  { name: '分享', link: 'Share', icon: 'share', main: false },
]

/** Returns the entries of a navigation bar's "more" menu: those in `names`, or all if `names` is empty. */
export const useNavMore = (names: string[] = []) => ({
  more: entries
    .filter(({ name }) => !names.length || names.includes(name))
    .map((entry) => ({ ...entry, to: entry.link === 'Share' ? undefined : { name: entry.link } })),
})
