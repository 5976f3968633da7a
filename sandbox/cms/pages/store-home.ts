/*
 * Builds a store's home page from the store that is passed to `blocks`. The store's goods are
 * sorted once per call, and the carousel, both rows and the full list are cut from that one array,
 * so each of them shows better-selling goods first.
 */
import { CmsPageType } from '@/api/codes/page'
import { couponOffers, storeProducts, type Product, type Store } from '../../world'
import {
  carouselBlock,
  couponsBlock,
  goodsRowsBlock,
  goodsSidewaysBlock,
  goodsWaterfallBlock,
  titleBlock,
  linkToProduct,
  type LinkedPoster,
} from '../blocks'
import type { CmsPageTemplate } from '../page'
import type { PosterLook } from '../../pictures/picture-urls'

/**
 * `toSorted` returns a new array, so the order of the list from `storeProducts` stays as it is.
 */
const storeGoodsBySales = (store: Store) => storeProducts(store.id).toSorted((a, b) => b.monthlySales - a.monthlySales)

/**
 * `index` must be 0 to 2, since there are three scenes; a fourth poster would get `undefined`. The
 * caller therefore slices the goods to three.
 */
const productPosterOf = (product: Product, store: Store, index: number): LinkedPoster => ({
  title: product.name.replace(`${product.brand} `, ''),
  text: product.sellingPoints.join(' '),
  tag: store.name,
  button: '去看看',
  emojis: [product.emoji],
  look: product.tone as PosterLook,
  scene: (['arch', 'hills', 'sun'] as const)[index],
  link: linkToProduct(product),
})

/**
 * Home page of a store. All stores have the same layout, filled with their own goods and coupons. One coupon of the
 * whole shop is added.
 */
const page: CmsPageTemplate = {
  id: 111,
  type: CmsPageType.storeHome,
  bgColor: '#f5f5f5',
  blocks: ({ store }) => {
    const goods = storeGoodsBySales(store)
    // Coupons without `storeIds` are left out here.
    const ownCoupons = couponOffers.filter(({ storeIds }) => storeIds?.includes(store.id))
    return [
      carouselBlock(goods.slice(0, 3).map((product, index) => productPosterOf(product, store, index))),
      couponsBlock(2, () => [...ownCoupons, ...couponOffers.filter(({ id }) => id === 3500002)], { couponStyle: 2 }),
      titleBlock('本店热销榜'),
      goodsSidewaysBlock(() => goods.slice(0, 12)),
      titleBlock('回头客最多'),
      goodsRowsBlock(() => goods.filter(({ goodRate }) => goodRate >= 98).slice(0, 3), { showComment: true }),
      titleBlock('全部商品'),
      goodsWaterfallBlock(() => goods),
    ]
  },
}
export default page
