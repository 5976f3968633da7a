import { CmsPageType } from '@/api/codes/page'
import { iconPicture } from '../../pictures/addresses'
import { block, goodsCard, mainButton } from '../blocks'
import type { Page } from '../page'

/**
 * Recommended goods, shown below the cart, after a payment, and on other pages with a result, such as that of a
 * cancelled order.
 */
export const recommendedGoods = (titleName: string) =>
  block('goods-recommend-pay-cart', {
    ...goodsCard,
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

const page: Page = {
  id: 125,
  type: CmsPageType.cart,
  blocks: () => [
    block('shopping-cart-nav-bar', {
      contentColor: 1,
      backgroundStyle: 1,
      backgroundColor: '#f5f5f5',
      showTitle: true,
      titleType: 1,
      title: '购物车',
      titlePositon: 1,
      titlePositonTwo: 1,
      iconList: [{ iconPath: iconPicture('location-line'), value: true }],
    }),
    block('unsettled', { radiusType: 20, pageMargin: 24 }),
    block('cart-nav-bottom', { buttonColor: mainButton, radiusType: 40, numStatistical: 1 }),
    recommendedGoods('猜你喜欢'),
  ],
}
export default page
