import { CmsPageType } from '@/api/codes/page'
import { emojiPicture } from '../../pictures/addresses'
import { couponOffers, pointsGoods, pointsPriceOf } from '../../world'
import {
  carousel,
  coupons,
  goodsGrid,
  goodsSideways,
  goodsWaterfall,
  iconGrid,
  navBar,
  title,
  toGame,
  toPage,
} from '../blocks'
import type { Page } from '../page'

/** Value of a link's `pageType` for the points mall, where goods have prices in points. */
const inMall = 3
const forPointsAlone = () => pointsGoods().filter((product) => !pointsPriceOf(product)!.amount)

const page: Page = {
  id: 103,
  type: CmsPageType.pointsMall,
  bgColor: '#fff7ea',
  blocks: () => [
    navBar('积分商城', { backgroundColor: '#fff7ea' }),
    carousel([
      {
        title: '积分当钱花',
        text: '购物签到都能攒',
        tag: '积分商城',
        button: '去签到',
        badge: '0元兑',
        emojis: ['🪙', '🎁', '🧸'],
        look: 'orange',
        scene: 'rays',
        link: toPage('签到'),
      },
      {
        title: '积分换好券',
        text: '500积分 兑20元',
        tag: '每人限3张',
        button: '去兑换',
        emojis: ['🎫', '💰', '🎉'],
        look: 'red',
        scene: 'rays',
        link: toPage('领券中心'),
      },
    ]),
    iconGrid(
      [
        { name: '每日签到', imgSrc: emojiPicture('📅'), link: toPage('签到') },
        { name: '全部分类', imgSrc: emojiPicture('🗂️'), link: { ...toPage('积分商城分类'), pageType: inMall } },
        { name: '我的奖品', imgSrc: emojiPicture('🏆'), link: toPage('我的抽奖') },
        { name: '领券中心', imgSrc: emojiPicture('🎫'), link: toPage('领券中心') },
        { name: '我的钱包', imgSrc: emojiPicture('👛'), link: toPage('我的钱包') },
      ],
      { row: 1 },
    ),
    title('积分试手气'),
    iconGrid(
      [
        { name: '大转盘', imgSrc: emojiPicture('🎡'), link: toGame('lucky-turntable') },
        { name: '刮刮卡', imgSrc: emojiPicture('🎟️'), link: toGame('scratch-card') },
        { name: '砸金蛋', imgSrc: emojiPicture('🥚'), link: toGame('golden-eggs') },
        { name: '摇一摇', imgSrc: emojiPicture('📱'), link: toGame('shake-it') },
      ],
      { row: 1, column: 4 },
    ),
    coupons(1, () => couponOffers.filter(({ receiveType }) => receiveType === 1), {
      showFloorTitle: true,
      floorBgColor: '#fff7ea',
      floorTitle: '积分换券',
      tip: '',
    }),
    title('只要积分'),
    goodsSideways(forPointsAlone),
    title('积分加一点钱'),
    goodsGrid(3, () => pointsGoods().filter((product) => pointsPriceOf(product)!.amount), {
      textSize: 24,
      showBuyButton: false,
    }),
    title('全部好礼'),
    goodsWaterfall(pointsGoods, { buyButtonStyle: '2', buyButtonText: '兑换', showCateNav: true }),
  ],
}
export default page
