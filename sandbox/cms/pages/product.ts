/*
 * Describes the product page as a stack of blocks, from the product's details down to the bar with
 * the purchase buttons. Most settings are fixed switches and colours. What varies with the kind of
 * sale is kept in two tables: `decoration` gives colours per promotion type, and `Groups` gives
 * the buttons per purchase type.
 */
import { CmsPageType } from '@/api/codes/page'
import { HermesType } from '@/api/codes/promotion'
import { iconPictureUrl } from '../../pictures/picture-urls'
import { makeBlock, goodsCardSettings, red } from '../blocks'
import type { CmsPageTemplate } from '../page'

/**
 * Shared by the blocks from the details to the shop, which keeps their margins and corners alike.
 * It is spread first, so a block can override a value; the coupon block adds nothing and gets this
 * very object.
 */
const card = { cradMargin: 24, borderRadius: 20 }
/**
 * Takes the icon's name and resolves it to a URL, so callers write '客服' with 'service-line' and no
 * path.
 */
const bottomBarEntry = (pagePath: number, text: string, icon: string) => ({
  pagePath,
  text,
  iconPath: iconPictureUrl(icon),
})

const page: CmsPageTemplate = {
  id: 124,
  type: CmsPageType.product,
  // The names in `product-select` become entries such as `{ keyName: 'address', value: true }`; to
  // hide one, its `value` has to be set apart from the others. In `Groups`, the types promote,
  // discount and seckill share one pair of buttons, for the cart and for buying, and the map gives
  // each type its own array. Group buying replaces both buttons with buying alone or starting a
  // group, and a pre-sale has a single button for the deposit. A new purchase type needs its own
  // entry here.
  blocks: () => [
    makeBlock('product-info', {
      ...card,
      mode: 2,
      showShare: true,
      backgroundColor: '#ffffff',
      showCollection: true,
      showSellPoint: true,
      showSellAmount: true,
      decoration: [
        { singleHermesType: HermesType.discount, backgroundStyle: 1, backgroundColor: '#c74a00' },
        { singleHermesType: HermesType.seckill, backgroundStyle: 1, backgroundColor: '#e00000' },
        { singleHermesType: HermesType.groupBuy, backgroundStyle: 1, backgroundColor: '#c92a5c' },
      ],
    }),
    makeBlock('product-coupon', card),
    makeBlock('product-select', {
      ...card,
      list: ['select', 'address', 'params', 'serve'].map((keyName) => ({ keyName, value: true })),
    }),
    makeBlock('product-comment', {
      ...card,
      title: '商品评价',
      btnBorderRadius: 32,
      showCommentBtn: true,
      showConsultBtn: true,
    }),
    makeBlock('product-qa', {
      ...card,
      title: '问大家',
      showAnswerNum: true,
      locationSwitch: true,
      locationTipText: '买过的人来回答',
    }),
    makeBlock('product-shop', {
      ...card,
      showServiceBtn: true,
      showGoShopBtn: true,
      showTag: true,
      showRate: true,
      btnBorderRadius: 32,
      logoBorderRadius: 16,
    }),
    makeBlock('product-content'),
    makeBlock('product-living', {
      showBig: true,
      showSmall: true,
      showCloseBtn: true,
      bigBackgroundColor: '#ffffff',
      smallBackgroundColor: red,
      bigBorderRadius: 16,
      smallBorderRadius: 40,
      imgBorderRadius: 12,
      bigIconList: [{ iconPath: iconPictureUrl('live-fill', red) }],
      smallIconList: [{ iconPath: iconPictureUrl('live-fill', '#ffffff') }],
    }),
    makeBlock('goods-recommend-details', {
      ...goodsCardSettings,
      style: 1,
      lineNum: 2,
      titleSwitch: true,
      titleName: '相似商品',
      titleNameColor: '#262626',
      titleNameFontSize: 32,
      titleNameStyle: ['bold'],
      splitStyle: 1,
      marginTop: 8,
      marginBottom: 24,
    }),
    makeBlock('product-nav-bottom', {
      list: [
        bottomBarEntry(1, '店铺', 'store-line'),
        bottomBarEntry(2, '客服', 'service-line'),
        bottomBarEntry(3, '购物车', 'shopping-cart-1-line'),
      ],
      Groups: [
        ...['promote', 'discount', 'seckill'].map((type) => ({
          type,
          btnGroup: [{ type: 'cartBtn' }, { type: 'buyBtn' }],
        })),
        {
          type: 'collage',
          btnGroup: [
            { type: 'oneCollage', text: '单独购买' },
            { type: 'initiateCollage', text: '发起拼团' },
          ],
        },
        { type: 'presale', btnGroup: [{ type: 'buyBtn', text: '立即付定金' }] },
      ],
    }),
  ],
}
export default page
