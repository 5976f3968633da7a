import { CmsPageType } from '@/api/codes/page'
import { iconPictureUrl } from '../../pictures/picture-urls'
import { makeBlock, goodsCardSettings, mainButtonBackground } from '../blocks'
import type { CmsPageTemplate } from '../page'

/**
 * Makes a block of recommended goods. The block is shown below the cart and on pages with a result, such as after a
 * payment or a cancelled order.
 */
export const recommendedGoodsBlock = (titleName: string) =>
  makeBlock('goods-recommend-pay-cart', {
    ...goodsCardSettings,
    style: 1,
    lineNum: 2,
    titleSwitch: true,
    titleName,
    titleNameColor: '#262626',
    titleNameFontSize: 32,
    titleNameStyle: ['bold'],
    splitStyle: 1,
    marginTop: 16,
    marginBottom: 24,
  })

const page: CmsPageTemplate = {
  id: 125,
  type: CmsPageType.cart,
  blocks: () => [
    makeBlock('shopping-cart-nav-bar', {
      contentColor: 1,
      backgroundStyle: 1,
      backgroundColor: '#f5f5f5',
      showTitle: true,
      titleType: 1,
      title: '购物车',
      titlePositon: 1,
      titlePositonTwo: 1,
      iconList: [{ iconPath: iconPictureUrl('location-line'), value: true }],
    }),
    makeBlock('unsettled', { radiusType: 20, pageMargin: 24 }),
    makeBlock('cart-nav-bottom', { buttonColor: mainButtonBackground, radiusType: 40, numStatistical: 1 }),
    recommendedGoodsBlock('猜你喜欢'),
  ],
}
export default page
