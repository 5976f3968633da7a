/*
 * Puts together one long sales page from the block helpers, top to bottom in the order of the
 * array. Nothing is looked up when the module loads: goods, coupons and the countdown's times are
 * worked out once `blocks` is called, so they follow the current state of the world and its clock.
 * Goods come from `goodsOfCategories`, cut or filtered here to fit their block, while most
 * pictures are described by words, emojis and a look. Two colours tie the blocks to the page's
 * background.
 */
import { CmsPageType } from '@/api/codes/page'
import { emojiPictureUrl, posterPictureUrl } from '../../pictures/picture-urls'
import { day, couponOfferById, startOfDay, timeText } from '../../world'
import {
  centredTitleBlock,
  makeBlock,
  countdownBlock,
  couponsBlock,
  pictureGridBlock,
  floatingButtonBlock,
  gapBlock,
  goodsGridBlock,
  goodsRowsBlock,
  goodsSidewaysBlock,
  navBarBlock,
  picturesBlock,
  textBlock,
  linkToCategory,
  linkToCmsPage,
  linkToPage,
} from '../blocks'
import type { CmsPageTemplate } from '../page'
import { goodsOfCategories } from '../goods-lists'

/**
 * Used for titles and other text that stand directly on the red background, and as the background
 * of the countdown's digits.
 */
const cream = '#fff3d6'
/**
 * Serves as the page's background and as the countdown's background and digit colour, so that the
 * countdown blends into the page. Changing it here keeps the three the same.
 */
const ground = '#d8150b'
/**
 * Two blocks use this list: the ranking takes the first ten goods, the sideways list only those
 * whose first SKU costs 50 or less. A product at exactly 50 is included.
 */
const food = ['零食粮油', '酒水饮料', '水果鲜花', '肉蛋蔬菜']

/** Marketing page of the sale before the Chinese new year, with a red background. */
const page: CmsPageTemplate = {
  id: 201,
  type: CmsPageType.marketing,
  bgColor: ground,
  // The countdown starts at midnight yesterday and ends at midnight ten days ahead, so it is
  // running on whatever day the page is built: on the 10th, it goes from the 9th to the 20th. The
  // three coupon ids must exist, because `!` only silences the type checker and a missing offer
  // would reach the block as undefined. The price filter reads `skus[0]`, so each product needs at
  // least one SKU. In the picture grid with style 6, the third entry is itself an array, which
  // puts two pictures in one place of the layout.
  blocks: () => [
    navBarBlock('年货大集', { backgroundColor: '#ffe9c9' }),
    floatingButtonBlock({ imgSrc: emojiPictureUrl('🏠'), link: linkToPage('首页') }, 1),
    // A picture with two links. The left half, with the words, opens the coupons. The right half opens the category of
    // the pictured goods.
    makeBlock('img-map', {
      src: posterPictureUrl({
        title: '把年味搬回家',
        text: '全场满199减30 上不封顶',
        tag: '新年囤好货',
        badge: '5折起',
        emojis: ['🧧', '🏮', '🍊'],
        look: 'red',
        scene: 'rays',
        width: 750,
        height: 440,
      }),
      list: [
        { left: 0, top: 0, width: 0.5, height: 1, link: linkToPage('领券中心') },
        { left: 0.5, top: 0, width: 0.5, height: 1, link: linkToCategory('零食粮油') },
      ],
    }),
    couponsBlock(3, () => [3500002, 3500003, 3500001].map((id) => couponOfferById(id)!), {
      couponStyle: 2,
      couponColor: '#d04a0a',
      marginTop: 24,
    }),
    countdownBlock('年货大集', [timeText(startOfDay() - day), timeText(startOfDay() + 10 * day)], {
      dimensionStyle: 1,
      copywritingColor: cream,
      colonColor: cream,
      cuteTextColor: ground,
      cuteBackgroundColor: cream,
      backgroundColor: ground,
      position: 'center',
    }),
    {
      ...goodsGridBlock(
        3,
        () => goodsOfCategories('零食粮油').slice(0, 6),
        {
          type: 3,
          specialSubjectImg: posterPictureUrl({
            title: '一口年味',
            text: '坚果糕点 满99减15',
            button: '全部零食',
            emojis: ['🥮', '🥜', '🍪'],
            look: 'snack',
            height: 260,
          }),
          specialSubjectLink: linkToCategory('零食粮油'),
          specialSubjectImgStyle: 1,
          specialSubjectImgMargin: 24,
          specialSubjectBgOpen: 1,
          hermesPrice: true,
          hermesTag: true,
          textSize: 24,
          showBuyButton: false,
        },
        'goods-setting',
      ),
    },
    centredTitleBlock('送礼不踩雷', cream),
    pictureGridBlock(6, [
      {
        title: '美酒配佳肴',
        text: '红酒米酒 礼盒装',
        button: '送长辈',
        emojis: ['🍷', '🎁', '🍾', '🧀'],
        look: 'night',
        scene: 'sun',
        link: linkToCategory('酒水饮料'),
      },
      {
        title: '送给她',
        text: '口红香水 限量礼盒',
        emojis: ['💄', '🌸'],
        look: 'beauty',
        scene: 'arch',
        link: linkToCategory('美妆个护'),
      },
      [
        {
          title: '送给孩子',
          text: '一玩就是半天',
          emojis: ['🧸', '🧩'],
          look: 'baby',
          link: linkToCategory('母婴玩具'),
        },
        {
          title: '送给球友',
          text: '手感不一样',
          emojis: ['🏀', '🏸'],
          look: 'sport',
          scene: 'hills',
          link: linkToCategory('运动户外'),
        },
      ],
    ]),
    centredTitleBlock('年货热销榜', cream),
    goodsRowsBlock(
      () => goodsOfCategories(...food).slice(0, 10),
      {
        type: 4,
        sortImgStyle: 1,
        backgroundColor: '#ff6a4d',
        buyButtonStyle: '1',
        buyButtonText: '去抢购',
        showComment: true,
        showBottomLine: true,
      },
      'goods-sort',
    ),
    centredTitleBlock('50元包年味', cream),
    goodsSidewaysBlock(() => goodsOfCategories(...food).filter(({ skus }) => skus[0].price <= 50), { goodsStyle: 3 }),
    pictureGridBlock(3, [
      { title: '鲜果', emojis: ['🍊'], look: 'fruit', link: linkToCategory('水果鲜花') },
      { title: '牛羊肉', emojis: ['🥩'], look: 'beauty', link: linkToCategory('肉蛋蔬菜') },
      { title: '新衣', emojis: ['🧥'], look: 'clothes', link: linkToCategory('服饰内衣') },
      { title: '焕新家', emojis: ['🏮'], look: 'home', link: linkToCategory('家居厨具') },
    ]),
    centredTitleBlock('大家都在囤', cream),
    goodsGridBlock(2, () => goodsOfCategories('水果鲜花', '肉蛋蔬菜', '酒水饮料'), {
      showCateNav: true,
      showSalesNum: true,
    }),
    gapBlock(24),
    textBlock('活动时间与优惠以下单页为准', { fontColor: cream, fontSize: 22, alignment: 'center' }),
    picturesBlock(
      [
        { title: '去露营', emojis: ['⛺'], look: 'fresh', width: 340, height: 160, link: linkToCmsPage(12, 202) },
        {
          title: '积分兑好礼',
          emojis: ['🪙'],
          look: 'orange',
          width: 340,
          height: 160,
          link: linkToPage('积分商城首页'),
        },
      ],
      { style: 2, marginBottom: 32 },
    ),
  ],
}
export default page
