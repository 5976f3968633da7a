/*
 * Builds the points mall's front page: ways to earn and spend points first, then prize games,
 * coupons and goods. The goods appear in three lists drawn from `pointsMallProducts`: those for
 * points alone, those that also need money, and finally everything. The price from `pointsPriceOf`
 * decides between the first two, so a product is in exactly one of them and again in the last.
 */
import { CmsPageType } from '@/api/codes/page'
import { emojiPictureUrl } from '../../pictures/picture-urls'
import { couponOffers, pointsMallProducts, pointsPriceOf } from '../../world'
import {
  carouselBlock,
  couponsBlock,
  goodsGridBlock,
  goodsSidewaysBlock,
  goodsWaterfallBlock,
  iconGridBlock,
  navBarBlock,
  titleBlock,
  linkToPrizeGame,
  linkToPage,
} from '../blocks'
import type { CmsPageTemplate } from '../page'

/** Value of a link's `pageType` for the points mall, where goods have prices in points. */
const pointsMallPageType = 3
/**
 * An `amount` of 0 or a missing one counts as points alone; an amount of 5 puts the product in the
 * grid further down, whose filter is the exact opposite. Change both together, or goods will be
 * missing or doubled. Each product of the mall must have a points price, as reading `amount` of
 * undefined would throw.
 */
const goodsForPointsAlone = () => pointsMallProducts().filter((product) => !pointsPriceOf(product)!.amount)

const page: CmsPageTemplate = {
  id: 103,
  type: CmsPageType.pointsMall,
  bgColor: '#fff7ea',
  // The link to the categories is a copy of the usual page link with `pageType` added after the
  // spread, so this value wins over one already there. Coupons are limited to those with
  // `receiveType` 1. Functions that give goods are passed by name, without calling them.
  blocks: () => [
    navBarBlock('积分商城', { backgroundColor: '#fff7ea' }),
    carouselBlock([
      {
        title: '积分当钱花',
        text: '购物签到都能攒',
        tag: '积分商城',
        button: '去签到',
        badge: '0元兑',
        emojis: ['🪙', '🎁', '🧸'],
        look: 'orange',
        scene: 'rays',
        link: linkToPage('签到'),
      },
      {
        title: '积分换好券',
        text: '500积分 兑20元',
        tag: '每人限3张',
        button: '去兑换',
        emojis: ['🎫', '💰', '🎉'],
        look: 'red',
        scene: 'rays',
        link: linkToPage('领券中心'),
      },
    ]),
    iconGridBlock(
      [
        { name: '每日签到', imgSrc: emojiPictureUrl('📅'), link: linkToPage('签到') },
        {
          name: '全部分类',
          imgSrc: emojiPictureUrl('🗂️'),
          link: { ...linkToPage('积分商城分类'), pageType: pointsMallPageType },
        },
        { name: '我的奖品', imgSrc: emojiPictureUrl('🏆'), link: linkToPage('我的抽奖') },
        { name: '领券中心', imgSrc: emojiPictureUrl('🎫'), link: linkToPage('领券中心') },
        { name: '我的钱包', imgSrc: emojiPictureUrl('👛'), link: linkToPage('我的钱包') },
      ],
      { row: 1 },
    ),
    titleBlock('积分试手气'),
    iconGridBlock(
      [
        { name: '大转盘', imgSrc: emojiPictureUrl('🎡'), link: linkToPrizeGame('lucky-turntable') },
        { name: '刮刮卡', imgSrc: emojiPictureUrl('🎟️'), link: linkToPrizeGame('scratch-card') },
        { name: '砸金蛋', imgSrc: emojiPictureUrl('🥚'), link: linkToPrizeGame('golden-eggs') },
        { name: '摇一摇', imgSrc: emojiPictureUrl('📱'), link: linkToPrizeGame('shake-it') },
      ],
      { row: 1, column: 4 },
    ),
    couponsBlock(1, () => couponOffers.filter(({ receiveType }) => receiveType === 1), {
      showFloorTitle: true,
      floorBgColor: '#fff7ea',
      floorTitle: '积分换券',
      tip: '',
    }),
    titleBlock('只要积分'),
    goodsSidewaysBlock(goodsForPointsAlone),
    titleBlock('积分加一点钱'),
    goodsGridBlock(3, () => pointsMallProducts().filter((product) => pointsPriceOf(product)!.amount), {
      textSize: 24,
      showBuyButton: false,
    }),
    titleBlock('全部好礼'),
    goodsWaterfallBlock(pointsMallProducts, { buyButtonStyle: '2', buyButtonText: '兑换', showCateNav: true }),
  ],
}
export default page
