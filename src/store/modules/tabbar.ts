import { defineStore } from 'pinia'
import { getReleasePage, type CmsLink, type CmsModule, type CmsPageQuery } from '@/api/cms'
import { CmsPageType } from '@/api/codes/page'
import { hotWordList } from '@/api/search'
import { nextTask } from '@/kit/next-task'
import { newestOnly } from '@/utils/newest-only'
import { themeColor } from '@/utils/theme'
import { useAppStore } from './app'

export interface TabbarItem {
  iconPath: string
  selectedIconPath: string
  text: string
  pagePath: string
}

/** What a retailer can set for the tab bar. */
interface BarSettings {
  /** Their paths are codes of pages. */
  list?: (Omit<TabbarItem, 'pagePath'> & { pagePath: number | string })[]
  bgColor?: string
  activeColor?: string
  color?: string
}

interface HeaderIcon {
  img?: string
  link?: CmsLink
}
/** What a retailer can set for the home page's header. */
export interface HeaderSettings {
  /** 1 icons at the left, 2 the shopper's place, 3 a single icon in a flat header. */
  style?: number
  /** 1 the colour, else the picture `bg`; 2 with a picture over it. */
  bgStyle?: number
  bgColor?: string
  bg?: string
  bgImg?: string
  /** 2: white. */
  contentColor?: number

  showLeft?: boolean
  leftIcon?: HeaderIcon[]
  style3LeftIcon?: HeaderIcon
  showLeftIcon?: boolean
  leftImgIcon?: string
  /** 2: a banner in the place of the shopper's place. */
  leftAreaStyle?: number
  positionIcon?: string
  downIcon?: string

  showMiddle?: boolean
  /** With `titleStyle` 1 a text, else a picture. */
  areaStyle?: number
  titleStyle?: number
  title?: string
  titleImg?: string

  showRight?: boolean
  rightIcon?: HeaderIcon[]

  /** 1: `bgColor` fills the box and `strokeColor` frames it; else the other way round. */
  searchMode?: number
  strokeColor?: string
  searchBorderRadius?: number | string
  /** 2: centred. */
  searchWordsPosition?: number
  /** 2: hot ones, else `searchWords`. */
  searchWordsType?: number
  searchWords?: { label: string }[]
  showPhotographIcon?: boolean
  photographIcon?: string
  showScanIcon?: boolean
  scanIcon?: string
  showSearchRight?: boolean
  searchIcon?: HeaderIcon[]
}

/** The pages that the retailer can put on the tab bar, by their code. */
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
const begin = newestOnly()

export const useTabbarStore = defineStore('tabbar', {
  state: () => ({
    items: [] as TabbarItem[],
    /** Kind of the released page that the items are from. */
    type: 0,
    setting: { bgColor: '#ffffff', activeColor: '#ff0000', inactiveColor: '#262626' },
    modulesList: [] as CmsModule[],
    /** The community tab is to open on its activities. */
    isCurrentActivityBar: false,
    /** Pages then leave no room for the tab bar. */
    useWXTabBar: false,
    /** The home header's settings and its search words. */
    platIndexData: { templateVariable: {} as HeaderSettings, searchText: [] as string[] },
  }),
  getters: {
    list: ({ items }) => items.filter(({ pagePath }) => pagePath !== servicePage || useAppStore().appInfo?.sobotSwitch),
    wantedType: () => (useAppStore().isSingleStore ? CmsPageType.storeBars : CmsPageType.tabBar),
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

    /** The bar and the home header of the whole market or of the single store, as the settings have it by now. */
    load(): Promise<void> {
      return this.getList({ type: this.wantedType })
    },

    async getList(query: CmsPageQuery) {
      const isNewest = begin()
      const { data } = await getReleasePage(query)
      if (!isNewest()) return
      this.type = query.type
      if (data?.moduleList) {
        this.changeModulesList(data.moduleList)
        for (const { templateCode, templateVariable } of data.moduleList) {
          if (barModules.has(templateCode)) this.showBar(templateVariable)
        }
      }
      await nextTask() // the bar is drawn first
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

    /** Draws the home header anew. */
    async emitPlatIndexShow() {
      const header = this.modulesList.find(({ templateCode }) => templateCode === 'plat-index')
      if (!header) return
      const templateVariable: HeaderSettings = header.templateVariable
      const { searchWordsType, searchWords = [] } = templateVariable
      let searchText = ['请输入商品名称']
      if (searchWordsType === 2) {
        // The header doesn't wait for its words.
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
