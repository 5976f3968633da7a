/*
 * Builds a page about stores that alternates store lists in several styles with pictures and
 * goods. Stores are split once, at load, into nearby ones and the rest, and each list takes its
 * share from one of these two groups. Category shortcuts are also prepared at load, while the
 * lists are sorted and cut when their functions run.
 */
import { CmsPageType } from '@/api/codes/page'
import { emojiPictureUrl } from '../../pictures/picture-urls'
import { nearbyStores, stores } from '../../world'
import {
  centredTitleBlock,
  makeBlock,
  pictureGridBlock,
  goodsGridBlock,
  goodsRowsBlock,
  iconGridBlock,
  navBarBlock,
  picturesBlock,
  storeListBlock,
  nearbyStoresBlock,
  linkToCategory,
} from '../blocks'
import type { CmsPageTemplate } from '../page'
import { mixedGoods, goodsOfCategories } from '../goods-lists'

/**
 * `includes` compares by identity, so this works only while `nearbyStores` holds the same objects
 * as `stores`; copies would all count as flagships.
 */
const flagships = stores.filter((store) => !nearbyStores.includes(store))
const headingBlock = (name: string) => centredTitleBlock(name, '#262626', { splitStyle: 1, lineColor: '#cccccc' })

/**
 * The order of the keys is the order of the icons. The page splits these eight into five and
 * three.
 */
const aisles = Object.entries({
  水果鲜花: '🍓',
  肉蛋蔬菜: '🥬',
  零食粮油: '🍪',
  酒水饮料: '🧋',
  服饰内衣: '👗',
  鞋靴箱包: '👟',
  手机数码: '📱',
  家居厨具: '🛋️',
}).map(([name, emoji]) => ({ name, imgSrc: emojiPictureUrl(emoji), link: linkToCategory(name) }))

/** Campaign page about stores. On the home page, the link "更多" above the stores leads here. */
const page: CmsPageTemplate = {
  id: 203,
  type: CmsPageType.campaign,
  bgColor: '#f5f5f5',
  // `toSorted` returns a new array, with the highest `rate` first. Sorting in place would reorder
  // `flagships` itself and so change the second list, which takes the first four in their original
  // order. A store can appear in both lists.
  blocks: () => [
    navBarBlock('逛好店'),
    picturesBlock([
      {
        title: '好店在身边',
        text: '门店最快30分钟送达',
        tag: '逛好店',
        button: '买点新鲜的',
        emojis: ['🏪', '🛵', '🥬'],
        look: 'fresh',
        scene: 'hills',
        link: linkToCategory('肉蛋蔬菜'),
      },
    ]),
    iconGridBlock(aisles, { scollType: 2, row: 1, list: [aisles.slice(0, 5), aisles.slice(5)] }),
    headingBlock('口碑好店'),
    storeListBlock(1, () => flagships.toSorted((a, b) => b.rate - a.rate).slice(0, 4)),
    headingBlock('品牌馆'),
    storeListBlock(2, () => flagships.slice(0, 4), { fansNum: true }),
    pictureGridBlock(1, [
      { title: '鲜果直发', text: '坏果包赔', emojis: ['🍊', '🍇'], look: 'fruit', link: linkToCategory('水果鲜花') },
      { title: '换季上新', text: '满269减40', emojis: ['🧥', '🧣'], look: 'clothes', link: linkToCategory('服饰内衣') },
    ]),
    headingBlock('镇店之宝'),
    goodsGridBlock(1, () => goodsOfCategories('手机数码').slice(0, 1), { showBuyPoint: true }),
    goodsRowsBlock(() => mixedGoods().slice(0, 4), { goodsStyle: 2, showMerchant: true }),
    makeBlock('gap', { gapNum: 32, style: 2, lineType: 'dashed', lineColor: '#d9d9d9' }),
    headingBlock('各地鲜选门店'),
    storeListBlock(4, () => nearbyStores.slice(0, 3), { distance: false }),
    headingBlock('更多好店'),
    nearbyStoresBlock(3, { filterBar: true }),
  ],
}
export default page
