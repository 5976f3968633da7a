/*
 * Builds the page layouts of the shop app once, when the module loads, and answers two kinds of
 * request from them. Each block goes through `module`, which numbers it and records it in
 * `allModules` as well as in its page. `releasedPage` hands out a page's blocks without their
 * goods, and `goodsOfModule` later finds a block again by its id and runs its `goods` function.
 * Goods and the countdown are worked out on request, while pictures, links and category icons stay
 * as they were at load.
 */
import { bannerPicture, emojiPicture, iconPicture } from '../pictures/addresses'
import { timeText } from './clock'
import { categories, products, type Product } from './goods'
import { isRunning, promotions } from './promotions'

/** A block of a page that the retailer laid out. `goods` picks what a goods block shows. */
export interface PageModule {
  /**
   * Given in order of creation, so a block inserted into `pages` shifts the ids of all later ones.
   */
  id: number
  templateCode: string
  templateVariable: Record<string, unknown>
  /**
   * A function rather than a list, so that each request sees the products and promotions of that
   * moment. Blocks without goods leave it out.
   */
  goods?: () => Product[]
}

/**
 * The first of `types` also serves as the page's id in `releasedPage`.
 */
interface Page {
  /** 1 home, 21 splash, 22 tab bar and header; 11 and 27 the same for a single store. */
  types: number[]
  bgColor?: string
  modules: PageModule[]
}

const allModules: PageModule[] = []

/** Goods, store, coupon and live queries name nothing but the module, so ids are unique over all pages. */
function module(templateCode: string, templateVariable: Record<string, unknown>, goods?: () => Product[]): PageModule {
  // The length before the push makes ids start at 1. `templateVariable` is kept as the same
  // object: copying it with a spread would read the `timeRange` getter once and freeze its value.
  const made = { id: allModules.length + 1, templateCode, templateVariable, goods }
  allModules.push(made)
  return made
}

/**
 * In these links, types 3 and 4 carry their target in `data`, whereas type 5 carries a category id
 * in `ref`.
 */
const toPage = (label: string) => ({ type: 4, data: label })
const toCategory = (id: number) => ({ type: 5, ref: [{ id }] })
const toSearch = (keyword: string) => ({ type: 3, data: keyword })

/**
 * One icon name gives both states: `home-4` becomes `home-4-line` in grey and `home-4-fill` in
 * red. The two colours repeat those in `tabColours`, so change them together.
 */
const tab = (pagePath: number, text: string, icon: string) => ({
  pagePath,
  text,
  iconPath: iconPicture(`${icon}-line`, '#666666'),
  selectedIconPath: iconPicture(`${icon}-fill`, '#ff0000'),
})
const tabColours = { bgColor: '#ffffff', activeColor: '#ff0000', color: '#666666' }
const home = tab(1, '首页', 'home-4')
const category = tab(2, '分类', 'classify-2')
const cart = tab(3, '购物车', 'shopping-cart-1')
const mine = tab(4, '我的', 'user-3')

/**
 * A function, because each page that shows the header needs a block with its own id.
 */
const header = () =>
  module('plat-index', {
    style: 2,
    bgStyle: 1,
    bgColor: '#ffffff',
    contentColor: 1,
    leftAreaStyle: 1,
    positionIcon: iconPicture('location-fill'),
    downIcon: iconPicture('down-small-fill'),
    showRight: true,
    rightIcon: [{ img: iconPicture('message-3-line'), link: toPage('消息') }],
    searchMode: 1,
    strokeColor: '#f5f5f5',
    searchBorderRadius: 32,
    searchWordsPosition: 1,
    searchWordsType: 2,
    searchWords: [{ label: '搜索商品' }],
    showPhotographIcon: true,
    photographIcon: iconPicture('camera-2-line', '#999999'),
    showScanIcon: true,
    scanIcon: iconPicture('scan-line', '#999999'),
  })

const title = (titleName: string, keyword: string) =>
  module('title', {
    titleName,
    style: 1,
    textStyle: ['bold'],
    color: '#262626',
    fontSize: 32,
    align: 'left',
    marginTop: 24,
    marginBottom: 16,
    openJump: true,
    jumpStyle: 2,
    tip: '更多',
    link: toSearch(keyword),
  })

const goodsCard = {
  goodsStyle: 1,
  goodsBorderRadius: 16,
  imgBorderRadius: 16,
  showName: true,
  showPrice: true,
  showLinePrice: true,
  showHermesLabel: true,
  showBuyButton: true,
  buyButtonStyle: 'add-cart',
  buyButtonColor: '#ff0000',
}

const categoryIcons = () => {
  // Cut into two rows of five to match `row: 2` and `column: 5` of the block that shows them.
  // Top-level categories after the tenth are left out.
  const icons = categories
    .filter(({ level }) => level === 1)
    .map(({ id, name, emoji }) => ({ name, imgSrc: emojiPicture(emoji), link: toCategory(id) }))
  return [icons.slice(0, 5), icons.slice(5, 10)]
}

/**
 * If several such promotions run at once, the first in the list counts. The countdown and the
 * goods below it both ask here, so they agree.
 */
const seckill = () => promotions.find((promotion) => promotion.type === 1500 && isRunning(promotion))
/**
 * `toSorted` returns a copy, so the shared `products` keep their order.
 */
const bestSellers = () => products.toSorted((a, b) => b.monthlySales - a.monthlySales)

/**
 * Must stay below the helpers and `allModules`, since building this array calls them straight
 * away. The blocks get ids 1 to 11 from top to bottom: the seckill goods are 9 and the best
 * sellers 11.
 */
const pages: Page[] = [
  {
    types: [21],
    modules: [
      module('single-image', {
        data: {
          imgSrc: bannerPicture({
            title: 'Lumeno',
            text: '好好生活，从这里开始',
            emojis: ['🛍️', '🍓', '👟', '🧸', '💐'],
            tone: 'brand',
            width: 750,
            height: 1624,
          }),
        },
      }),
    ],
  },
  {
    types: [22],
    modules: [
      module('nav-bottom', { ...tabColours, list: [home, category, tab(5, '社区', 'compass'), cart, mine] }),
      header(),
    ],
  },
  {
    types: [27],
    modules: [module('store-footer-plat', { ...tabColours, list: [home, category, cart, mine] }), header()],
  },
  {
    types: [1, 11],
    bgColor: '#f5f5f5',
    modules: [
      module('swiper', {
        list: [
          {
            imgSrc: bannerPicture({
              title: '当季鲜果',
              text: '产地直发 坏果包赔',
              emojis: ['🍓', '🥭', '🍇'],
              tone: 'fruit',
            }),
            link: toCategory(11),
          },
          {
            imgSrc: bannerPicture({ title: '露营季', text: '装备低至7折', emojis: ['⛺', '🔦', '🧭'], tone: 'sport' }),
            link: toSearch('露营'),
          },
          {
            imgSrc: bannerPicture({
              title: '焕新你的桌面',
              text: '键盘 耳机 显示器',
              emojis: ['🎧', '⌨️', '🖥️'],
              tone: 'digital',
            }),
            link: toCategory(17),
          },
        ],
        marginTop: 16,
        marginBottom: 16,
        pageMargin: 24,
        imgRadius: 16,
        carouselInterval: 4,
        carouselColor: '#ff0000',
        carouselStyle: 'line',
        style: 1,
      }),
      module('img-text-nav', {
        scollType: 1,
        list: categoryIcons(),
        row: 2,
        column: 5,
        imgSize: 88,
        fontSize: 24,
        color: '#262626',
        bgStyle: 1,
        bgColor: '#ffffff',
        radiusType: 16,
        marginBottom: 16,
        pageMargin: 24,
      }),
      module('count-down', {
        // Read when the page is asked for: the seckill of that moment.
        get timeRange() {
          const running = seckill()
          // Without a running seckill the range is empty, and the goods block after it has no
          // goods either.
          return running ? [timeText(running.startTime), timeText(running.endTime)] : []
        },
        copywriting: '限时秒杀 距结束',
        copywritingColor: '#262626',
        colonColor: '#ff0000',
        cuteTextColor: '#ffffff',
        cuteBackgroundColor: '#ff0000',
        backgroundStyle: 1,
        backgroundColor: '#ffffff',
        position: 'left',
        linkSwitch: true,
        link: toPage('秒杀页'),
      }),
      module('goods', { ...goodsCard, style: 3, marginBottom: 16 }, () =>
        products.filter(({ id }) => seckill()?.productIds.includes(id)),
      ),
      title('大家都在买', '热销'),
      module('goods-recommend', { ...goodsCard, style: 1, lineNum: 2, displayStyle: 2, marginBottom: 24 }, bestSellers),
    ],
  },
]

/** Nothing when the retailer has released no such page. */
export function releasedPage(type: number) {
  // Type 11 finds the same page as type 1, so its blocks carry `pageId` 1.
  const page = pages.find(({ types }) => types.includes(type))
  return (
    page && {
      bgColor: page.bgColor,
      moduleList: page.modules.map(({ id, templateCode, templateVariable }) => ({
        id,
        pageId: page.types[0],
        templateCode,
        templateVariable,
      })),
    }
  )
}

/**
 * `Number` lets an id arrive as text, such as `'11'`. Unknown or unreadable ids and blocks without
 * goods all give an empty list.
 */
export const goodsOfModule = (id: unknown) => allModules.find((module) => module.id === Number(id))?.goods?.() ?? []
