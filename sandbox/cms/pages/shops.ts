import { CmsPageType } from '@/api/codes/page'
import { emojiPicture } from '../../pictures/addresses'
import { nearbyStores, stores } from '../../world'
import {
  bigTitle,
  block,
  cube,
  goodsGrid,
  goodsRows,
  iconGrid,
  navBar,
  pictures,
  storeList,
  storesNearby,
  toCategory,
} from '../blocks'
import type { Page } from '../page'
import { mixed, ofCategories } from '../shelves'

const flagships = stores.filter((store) => !nearbyStores.includes(store))
const heading = (name: string) => bigTitle(name, '#262626', { splitStyle: 1, lineColor: '#cccccc' })

const aisles = Object.entries({
  水果鲜花: '🍓',
  肉蛋蔬菜: '🥬',
  零食粮油: '🍪',
  酒水饮料: '🧋',
  服饰内衣: '👗',
  鞋靴箱包: '👟',
  手机数码: '📱',
  家居厨具: '🛋️',
}).map(([name, emoji]) => ({ name, imgSrc: emojiPicture(emoji), link: toCategory(name) }))

/** Campaign page about stores. "更多" above the stores on the home page opens it. */
const page: Page = {
  id: 203,
  type: CmsPageType.campaign,
  bgColor: '#f5f5f5',
  blocks: () => [
    navBar('逛好店'),
    pictures([
      {
        title: '好店在身边',
        text: '门店最快30分钟送达',
        tag: '逛好店',
        button: '买点新鲜的',
        emojis: ['🏪', '🛵', '🥬'],
        look: 'fresh',
        scene: 'hills',
        link: toCategory('肉蛋蔬菜'),
      },
    ]),
    iconGrid(aisles, { scollType: 2, row: 1, list: [aisles.slice(0, 5), aisles.slice(5)] }),
    heading('口碑好店'),
    storeList(1, () => flagships.toSorted((a, b) => b.rate - a.rate).slice(0, 4)),
    heading('品牌馆'),
    storeList(2, () => flagships.slice(0, 4), { fansNum: true }),
    cube(1, [
      { title: '鲜果直发', text: '坏果包赔', emojis: ['🍊', '🍇'], look: 'fruit', link: toCategory('水果鲜花') },
      { title: '换季上新', text: '满269减40', emojis: ['🧥', '🧣'], look: 'clothes', link: toCategory('服饰内衣') },
    ]),
    heading('镇店之宝'),
    goodsGrid(1, () => ofCategories('手机数码').slice(0, 1), { showBuyPoint: true }),
    goodsRows(() => mixed().slice(0, 4), { goodsStyle: 2, showMerchant: true }),
    block('gap', { gapNum: 32, style: 2, lineType: 'dashed', lineColor: '#d9d9d9' }),
    heading('各地鲜选门店'),
    storeList(4, () => nearbyStores.slice(0, 3), { distance: false }),
    heading('更多好店'),
    storesNearby(3, { filterBar: true }),
  ],
}
export default page
