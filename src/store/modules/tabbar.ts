import { defineStore } from 'pinia'
import { getReleasePage, type CmsLink, type CmsModule, type CmsPageQuery } from '@/api/cms'
import { CmsPageType } from '@/api/codes/page'
import { hotWordList } from '@/api/search'
import { nextTask } from '@/kit/next-task'
import { minCache } from '@/utils/min-cache'
import { newestOnly } from '@/utils/newest-only'
import { themeColor } from '@/utils/theme'
import { useAppStore } from './app'

export interface TabbarItem {
  iconPath: string
  selectedIconPath: string
  text: string
  pagePath: string
}

/** The retailer's settings for the tab bar. */
interface BarSettings {
  /** Items of the tab bar. Their `pagePath` is a code from `tabPages`. */
  list?: (Omit<TabbarItem, 'pagePath'> & { pagePath: number | string })[]
  bgColor?: string
  activeColor?: string
  color?: string
}

interface HeaderIcon {
  img?: string
  link?: CmsLink
}
/** The retailer's settings for the header of the home page. */
export interface HeaderSettings {
  /**
   * Content on the left: 1 for icons, 2 for the shopper's place, 3 for a single icon in a header that is less high. If
   * missing, there is no header.
   */
  style?: number
  /**
   * Background: 1 for the colour `bgColor`, any other value for the picture `bg`. With 2, the picture `bgImg` is also
   * shown above it.
   */
  bgStyle?: number
  bgColor?: string
  bg?: string
  bgImg?: string
  /** 2 if the texts are white. */
  contentColor?: number

  showLeft?: boolean
  leftIcon?: HeaderIcon[]
  style3LeftIcon?: HeaderIcon
  showLeftIcon?: boolean
  leftImgIcon?: string
  /** 2 if the picture `bgImg` is shown instead of the shopper's place. */
  leftAreaStyle?: number
  positionIcon?: string
  downIcon?: string

  showMiddle?: boolean
  /** If `areaStyle` and `titleStyle` are both 1, the title is the text `title`, otherwise the picture `titleImg`. */
  areaStyle?: number
  titleStyle?: number
  title?: string
  titleImg?: string

  showRight?: boolean
  rightIcon?: HeaderIcon[]

  /**
   * 1 if the search box is filled with `bgColor` and has a border in `strokeColor`. Otherwise, the two colours are
   * exchanged.
   */
  searchMode?: number
  strokeColor?: string
  searchBorderRadius?: number | string
  /** 2 if the text in the search box is centred. */
  searchWordsPosition?: number
  /** 2 if the search box suggests popular search words. Otherwise, it suggests those in `searchWords`. */
  searchWordsType?: number
  searchWords?: { label: string }[]
  showPhotographIcon?: boolean
  photographIcon?: string
  showScanIcon?: boolean
  scanIcon?: string
  showSearchRight?: boolean
  searchIcon?: HeaderIcon[]
}

/** Pages that the retailer can put on the tab bar, by their code. */
export const tabPages: Record<string, string> = {
  1: '/pages/main/index',
  2: '/pages/main/category',
  3: '/pages/main/cart',
  4: '/pages/main/mine',
  5: '/pages/main/community',
  6: '/pages/scan-shopping/index',
  7: '/pages/store/product',
  8: '/pages/my-sobot/index',
  9: '/pages/news/news-center',
}
const servicePage = tabPages[8]
const barModules = new Set(['nav-bottom', 'store-footer-plat', 'store-footer'])
const beginRequest = newestOnly()

export const useTabbarStore = defineStore('tabbar', {
  state: () => ({
    items: [] as TabbarItem[],
    /** Kind of the page that contains these items, one of `CmsPageType`. */
    type: 0,
    setting: { bgColor: '#ffffff', activeColor: '#ff0000', inactiveColor: '#262626' },
    modulesList: [] as CmsModule[],
    /** Whether the community tab shows its activities when it next opens. */
    isCurrentActivityBar: false,
    /** Whether WeChat draws the tab bar. The app itself doesn't use this. */
    useWXTabBar: false,
    /** Settings of the home page's header, and the search words in it. */
    platIndexData: { templateVariable: {} as HeaderSettings, searchText: [] as string[] },
  }),
  getters: {
    list: ({ items }) => items.filter(({ pagePath }) => pagePath !== servicePage || useAppStore().appInfo?.sobotSwitch),
    barPageType: () => (useAppStore().isSingleStore ? CmsPageType.storeBars : CmsPageType.tabBar),
  },
  actions: {
    initData() {
      this.items = []
      this.modulesList = []
    },
    changeList(list: TabbarItem[]) {
      this.items = list
    },
    changeSetting(setting: { bgColor: string; activeColor: string; inactiveColor: string }) {
      this.setting = setting
    },
    changeModulesList(modules: CmsModule[]) {
      this.modulesList = modules
    },
    changeCommunityCurrentTab(isActivity: boolean) {
      this.isCurrentActivityBar = isActivity
    },
    changePlatIndexData(data: { templateVariable: HeaderSettings; searchText: string[] }) {
      this.platIndexData = data
    },
    changeUseWXTabBar(isUsed: boolean) {
      this.useWXTabBar = isUsed
    },

    /**
     * Loads the tab bar and the header of the home page. The retailer's settings decide whether they are those of the
     * whole mall or of a single store.
     */
    load(): Promise<void> {
      return this.getList({ type: this.barPageType })
    },

    async getList(query: CmsPageQuery) {
      const isNewest = beginRequest(`${query.type} ${minCache.get('store')?.storeId}`) // the request client adds the chosen store
      const { data } = await getReleasePage(query)
      if (!isNewest()) return
      this.type = query.type
      if (data?.moduleList) {
        this.changeModulesList(data.moduleList)
        for (const { templateCode, templateVariable } of data.moduleList) {
          if (barModules.has(templateCode)) this.showBar(templateVariable)
        }
      }
      await nextTask() // draws the bar first
      await this.emitPlatIndexShow()
    },

    showBar({ list = [], bgColor, activeColor, color }: BarSettings) {
      const items = list.map((item) => ({
        iconPath: item.iconPath,
        selectedIconPath: item.selectedIconPath,
        text: item.text,
        pagePath: tabPages[item.pagePath] ?? '',
      }))
      this.changeList(items)
      this.changeSetting({
        bgColor: themeColor(bgColor || '#ffffff'),
        activeColor: themeColor(activeColor || '#ff0000'),
        inactiveColor: themeColor(color || '#262626'),
      })
    },

    /** Updates the header of the home page. */
    async emitPlatIndexShow() {
      const header = this.modulesList.find(({ templateCode }) => templateCode === 'plat-index')
      if (!header) return
      const templateVariable: HeaderSettings = header.templateVariable
      const { searchWordsType, searchWords = [] } = templateVariable
      let searchText = ['请输入商品名称']
      if (searchWordsType === 2) {
        // Shows the old search words or a standard text until the new ones have loaded.
        const shown = this.platIndexData.searchText
        this.changePlatIndexData({ templateVariable, searchText: shown.length ? shown : searchText })
        try {
          const { data } = await hotWordList({ count: 6, types: [0] })
          const { searchHotWordList = [] } = data
          if (searchHotWordList.length) searchText = searchHotWordList.map(({ keyword }) => keyword)
        } catch (error) {
          console.error('tabbar hotWordList', error)
        }
      } else if (searchWords.length) searchText = searchWords.map(({ label }) => label)
      this.changePlatIndexData({ templateVariable, searchText })
    },
  },
})
