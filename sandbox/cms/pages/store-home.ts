import { CmsPageType } from '@/api/codes/page'
import { couponOffers, storeProducts, type Product, type Store } from '../../world'
import { carousel, coupons, goodsRows, goodsSideways, goodsWaterfall, title, toProduct, type Linked } from '../blocks'
import type { Page } from '../page'
import type { PosterLook } from '../../pictures/addresses'

const goodsOf = (store: Store) => storeProducts(store.id).toSorted((a, b) => b.monthlySales - a.monthlySales)

const posterOf = (product: Product, store: Store, index: number): Linked => ({
  title: product.name.replace(`${product.brand} `, ''),
  text: product.sellingPoints.join(' '),
  tag: store.name,
  button: '去看看',
  emojis: [product.emoji],
  look: product.tone as PosterLook,
  scene: (['arch', 'hills', 'sun'] as const)[index],
  link: toProduct(product),
})

/**
 * Home page of a store. All stores have the same layout, filled with their own goods and coupons. One coupon of the
 * whole shop is added.
 */
const page: Page = {
  id: 111,
  type: CmsPageType.storeHome,
  bgColor: '#f5f5f5',
  blocks: ({ store }) => {
    const goods = goodsOf(store)
    const ownCoupons = couponOffers.filter(({ storeIds }) => storeIds?.includes(store.id))
    return [
      carousel(goods.slice(0, 3).map((product, index) => posterOf(product, store, index))),
      coupons(2, () => [...ownCoupons, ...couponOffers.filter(({ id }) => id === 3500002)], { couponStyle: 2 }),
      title('本店热销榜'),
      goodsSideways(() => goods.slice(0, 12)),
      title('回头客最多'),
      goodsRows(() => goods.filter(({ goodRate }) => goodRate >= 98).slice(0, 3), { showComment: true }),
      title('全部商品'),
      goodsWaterfall(() => goods),
    ]
  },
}
export default page
