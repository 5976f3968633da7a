/*
 * Builds two page templates: one with the app's bottom bar and the home page's header, one with
 * the bars that stores need. Four bottom bar items are made once, when the module loads, and go
 * into the bottom bars of both templates, so changing one of them changes both. The blocks
 * themselves are made on each call of `blocks`, and the store template reads `store.delivery` then
 * to choose between two looks.
 */
import { CmsPageType } from '@/api/codes/page'
import { iconPictureUrl } from '../../pictures/picture-urls'
import { bottomBarColours, bottomBarItem, makeBlock, red, linkToPage, type Block } from '../blocks'
import type { CmsPageTemplate } from '../page'

/**
 * The first argument is not the item's place in the bar. In the app's bar, the item with number 5
 * stands third, between numbers 2 and 3, because the order of `list` decides.
 */
const home = bottomBarItem(1, '首页', 'home-4')
const category = bottomBarItem(2, '分类', 'classify-2')
const cart = bottomBarItem(3, '购物车', 'shopping-cart-1')
const mine = bottomBarItem(4, '我的', 'user-3')

const homeHeaderBlock = (): Block =>
  makeBlock('plat-index', {
    style: 2,
    bgStyle: 1,
    bgColor: '#ffffff',
    contentColor: 1,
    showLeft: true,
    showLeftIcon: false,
    leftAreaStyle: 1,
    positionIcon: iconPictureUrl('location-fill'),
    downIcon: iconPictureUrl('down-small-fill'),
    showMiddle: false,
    showRight: true,
    rightIcon: [{ img: iconPictureUrl('message-3-line'), link: linkToPage('消息') }],
    searchMode: 2,
    strokeColor: '#f5f5f5',
    searchBorderRadius: 32,
    searchWordsPosition: 1,
    searchWordsType: 2,
    searchWords: [{ label: '搜索商品' }],
    showPhotographIcon: true,
    photographIcon: iconPictureUrl('camera-2-line', '#999999'),
    showScanIcon: true,
    scanIcon: iconPictureUrl('scan-line', '#999999'),
    showSearchRight: false,
  })

/** Tab bar of the app, and header of the home page. */
const bars: CmsPageTemplate = {
  id: 122,
  type: CmsPageType.tabBar,
  // Takes no argument, since nothing in these bars depends on a store.
  blocks: () => [
    makeBlock('nav-bottom', {
      ...bottomBarColours,
      list: [home, category, bottomBarItem(5, '社区', 'compass'), cart, mine],
    }),
    homeHeaderBlock(),
  ],
}

/**
 * Header and bottom bar of a store's page, and two bars for an app that shows a single store: `plat-index` on its home
 * page, `store-footer` as its tab bar.
 */
const storeBars: CmsPageTemplate = {
  id: 127,
  type: CmsPageType.storeBars,
  // The caller must pass an object with a `store`. With delivery, the header gets the green look
  // and the footer five items; without it, the white look and four items. The conditional item is
  // spread from an array because spreading `false` into a list would throw, while an empty array
  // adds nothing.
  blocks: ({ store }) => [
    makeBlock('store-head-plat', {
      style: store.delivery ? 2 : 1,
      bgColor: store.delivery ? '#2a9d5c' : '#ffffff',
      contentStyle: store.delivery ? 2 : 1,
      storeLogo: true,
      logoRadius: 16,
      jumpTip: true,
      storeScore: true,
      fansNum: true,
      salesNum: true,
      followBtn: true,
      followBtnStyle: 'follow1',
      followBtnColor: red,
      followBtn2Color: '#fff0f0',
      noticesShow: true,
      tabsList: [
        { title: '首页', pagePath: 1 },
        { title: '分类', pagePath: 2 },
        { title: '评价', pagePath: 3 },
      ],
      cradMargin: 24,
      cardRadius: 20,
    }),
    makeBlock('store-footer-plat', {
      ...bottomBarColours,
      style: 1,
      list: [
        bottomBarItem(1, '店铺首页', 'store'),
        bottomBarItem(7, '全部商品', 'shopping-bag-1'),
        bottomBarItem(2, '店铺分类', 'classify-2'),
        bottomBarItem(8, '客服', 'service'),
        ...(store.delivery ? [bottomBarItem(6, '扫码购', 'scan')] : []),
      ],
    }),
    makeBlock('store-footer', { ...bottomBarColours, list: [home, category, cart, mine] }),
    homeHeaderBlock(),
  ],
}

export default [bars, storeBars]
