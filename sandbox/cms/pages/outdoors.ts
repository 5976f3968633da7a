/*
 * Composes a campaign page that moves from pictures and a film to coupons, stores, live rooms and
 * finally tabs with goods. Pictures lead to a search when their theme cuts across categories, such
 * as camping, and to a category otherwise. The lists of coupons, stores and rooms are filtered
 * from the shared world data inside functions, so nothing is selected when the module loads. Each
 * tab carries its own blocks, built by the same helpers as the rest of the page, and shows its
 * goods in a different layout.
 */
import { CmsPageType } from '@/api/codes/page'
import { filmUrl, posterPictureUrl } from '../../pictures/picture-urls'
import { couponOffers, liveRooms, stores } from '../../world'
import {
  centredTitleBlock,
  makeBlock,
  carouselBlock,
  couponsBlock,
  pictureGridBlock,
  goodsGridBlock,
  goodsRowsBlock,
  goodsSidewaysBlock,
  liveRoomsBlock,
  navBarBlock,
  searchBoxBlock,
  storeListBlock,
  tabsBlock,
  linkToCategory,
  linkToSearch,
} from '../blocks'
import type { CmsPageTemplate } from '../page'
import { goodsOfCategories } from '../goods-lists'

/** Campaign page about outdoor goods. The page shows the goods of all its tabs below each other. */
const page: CmsPageTemplate = {
  id: 202,
  type: CmsPageType.campaign,
  bgColor: '#eaf6ff',
  // An offer without `storeIds` passes the coupon filter only if its id is 3500005, as `?.` then
  // gives undefined; others must name store 1006. A store is listed if it sells at least one of
  // the three categories. `slice(1, 4)` skips the first live room and takes up to three. Each
  // tab's blocks begin with a title equal to the tab's own, which marks where its goods start
  // while all tabs are shown below each other; rename both together. The search box and tabs
  // repeat the page's `bgColor`, so change these three together.
  blocks: () => [
    navBarBlock('户外季', {
      style: 1,
      showCart: true,
      showShare: true,
      showMore: true,
      searchWordsType: 2,
      strokeColor: '#f5f5f5',
      searchBorderRadius: 32,
      searchWordsPosition: 1,
    }),
    carouselBlock(
      [
        {
          title: '周末去露营',
          text: '装备低至7折',
          tag: '户外季',
          button: '马上出发',
          emojis: ['⛺', '🔦', '🧭'],
          look: 'sport',
          scene: 'hills',
          link: linkToSearch('露营'),
        },
        {
          title: '沿河骑行',
          text: '30公里说走就走',
          tag: '户外季',
          button: '选辆好车',
          emojis: ['🚲', '🧢', '🕶️'],
          look: 'green',
          scene: 'hills',
          link: linkToSearch('自行车'),
        },
        {
          title: '冬天就要滑雪',
          text: '新手套装一次买齐',
          tag: '户外季',
          button: '去看装备',
          emojis: ['🎿', '🧤', '🧣'],
          look: 'blue',
          scene: 'sun',
          link: linkToSearch('滑雪'),
        },
      ],
      { style: 2, imgGap: 48, loupe: true, pageMargin: 0, carouselStyle: 'num', carouselColor: '#0b3d63' },
    ),
    makeBlock('video', {
      video: { url: filmUrl('outdoors') },
      imagsrc: posterPictureUrl({
        title: '三秒搭好帐篷',
        text: '点一下 看看有多快',
        emojis: ['⛺', '🙋‍♂️', '🔦'],
        look: 'green',
        scene: 'hills',
        height: 395,
      }),
      showProgressBar: true,
      showAutoPlay: false,
      radius: 20,
      videoStyle: 2,
      pageMargin: 24,
      marginTop: 8,
      marginBottom: 16,
    }),
    couponsBlock(2, () => couponOffers.filter(({ storeIds, id }) => storeIds?.includes(1006) || id === 3500005)),
    pictureGridBlock(7, [
      {
        title: '去山里住一晚',
        text: '帐篷 手电 指南针 一次买齐',
        button: '露营清单',
        badge: '3件8折',
        emojis: ['⛺', '🧭', '🔦'],
        look: 'fresh',
        scene: 'hills',
        link: linkToSearch('露营'),
      },
      { title: '球场见', text: '篮球羽毛球', emojis: ['🏀', '🏸'], look: 'orange', link: linkToCategory('运动户外') },
      { title: '在家练', text: '瑜伽垫哑铃', emojis: ['🧘', '🏋️'], look: 'baby', link: linkToSearch('瑜伽') },
    ]),
    makeBlock('advertising-swiper', {
      adId: 9001,
      marginTop: 8,
      marginBottom: 16,
      pageMargin: 24,
      imgRadius: 20,
      carouselInterval: 4,
      carouselColor: '#ffffff',
      carouselStyle: 'solid',
      style: 1,
    }),
    centredTitleBlock('装备党的店', '#1f7fd6'),
    storeListBlock(
      3,
      () => stores.filter(({ sells }) => sells.some((name) => ['运动户外', '服饰内衣', '手机数码'].includes(name))),
      {
        shopAge: true,
        fansNum: true,
      },
    ),
    centredTitleBlock('达人带你选', '#1f7fd6'),
    liveRoomsBlock(2, () => liveRooms.slice(1, 4), { liveStateStyle: 2 }),
    searchBoxBlock({ bgColor: '#eaf6ff', strokeColor: '#ffffff' }),
    tabsBlock(
      [
        {
          title: '露营骑行',
          blocks: [
            centredTitleBlock('露营骑行', '#1f7fd6'),
            goodsGridBlock(2, () => goodsOfCategories('户外露营', '健身骑行')),
          ],
        },
        {
          title: '球类健身',
          blocks: [centredTitleBlock('球类健身', '#1f7fd6'), goodsRowsBlock(() => goodsOfCategories('球类运动'))],
        },
        {
          title: '鞋服',
          blocks: [
            centredTitleBlock('鞋服', '#1f7fd6'),
            goodsGridBlock(3, () => goodsOfCategories('鞋靴'), { textSize: 24, showBuyButton: false }),
          ],
        },
        {
          title: '路上吃的',
          blocks: [centredTitleBlock('路上吃的', '#1f7fd6'), goodsSidewaysBlock(() => goodsOfCategories('零食粮油'))],
        },
      ],
      {
        displayStyle: 2,
        checkedStyleSetting: 1,
        checkedStyleColor: '#2f93e6',
        titleActiveColor: '#1f7fd6',
        backgroundColor: '#eaf6ff',
      },
    ),
  ],
}
export default page
