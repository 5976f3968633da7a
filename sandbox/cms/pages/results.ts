import { CmsPageType } from '@/api/codes/page'
import { iconPictureUrl } from '../../pictures/picture-urls'
import { lotteries, now } from '../../world'
import { makeBlock } from '../blocks'
import type { CmsPageTemplate } from '../page'
import { recommendedGoodsBlock } from './cart'

/**
 * Blocks of the page after a payment. The last one, with recommended goods, is also shown after an order was received
 * or cancelled, and on the page of a buying group.
 */
const page: CmsPageTemplate = {
  id: 129,
  type: CmsPageType.results,
  blocks: () => [
    makeBlock('pay-success', {
      style: 1,
      backgroundStyle: 1,
      backgroundColor: '#ffffff',
      radiusType: 20,
      pageMarginType: 24,
      btnRadiusType: 20,
      contentColor: 1,
      goHome: true,
      viewOrder: true,
      iconList: [{ iconPath: iconPictureUrl('check-circle-fill', '#12ce66') }],
      payName: '支付成功',
    }),
    makeBlock('advertising-swiper-disabled'),
    makeBlock('big-wheel', {
      active: lotteries
        .filter(({ startTime, endTime }) => startTime <= now() && now() < endTime)
        .map(({ id }) => ({ id, status: 4 })),
    }),
    recommendedGoodsBlock('买了的人还买了'),
  ],
}
export default page
