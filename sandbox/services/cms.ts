/*
 * Answers the requests for retailer-made pages: the page itself, the rows of its blocks, the
 * settings of browse tasks, and articles. For a block, `findRequestedBlock` finds the block, one
 * of its functions gives the raw records, and `paginateBlockRows` cuts out a page and shapes each
 * record for the app. The goods, store and coupon rows start from the rows of other services, then
 * drop, rename or add fields. Filters run before the paging, so `totalPage` counts only the rows
 * that are left.
 */
import type {
  Article,
  ArticleCategory,
  CmsLiveRoom,
  CmsModuleGoods,
  CmsPage,
  CmsStoreCard,
  ModuleGoodsRows,
  ModuleRows,
} from '@/api/cms'
import type { Coupon } from '@/api/coupon'
import { findRequestedBlock, findReleasedPage } from '../cms'
import { articleCoverUrlOf, articles } from '../cms/pages/articles'
import { audienceCountOf } from '../live/live-chat'
import { emojiPictureUrl } from '../pictures/picture-urls'
import { defineAlternatives, paginate, defineServices } from '../service'
import {
  beginBrowseTask,
  browseTasks,
  categories,
  productAndSkuById,
  liveStatusOf,
  singleStoreFilter,
  pointsPriceOf,
  monthlySalesForPointsOf,
  promotionOf,
  reviewCountAndGoodRateOf,
  storeById,
  timeText,
  type CouponOffer,
  type Member,
  type Product,
  type Store,
} from '../world'
import { couponOfferRow } from './coupon'
import { cornerLabelUrlOf, goodsRow } from './product/info'
import { deliveryPriceTypeOf, storeRow } from './store/info'

/**
 * `rows` is undefined if the block isn't found or has no such content, and the default turns that
 * into an empty list. `toRow` runs after the page is cut, so the lookups it makes are done only
 * for the rows that are sent.
 */
function paginateBlockRows<Row, Shown>(
  rows: Row[] = [],
  query: Record<string, any>,
  toRow: (row: Row) => Shown,
): ModuleRows<Shown> {
  const page = paginate(rows, query)
  return { listObj: page.rows.map(toRow), totalPage: page.totalPage }
}

/**
 * Returns a copy of the row without the fields `names`. Other services send these fields, but the service for
 * retailer-made pages doesn't.
 */
const omitFields = <Row extends object, Name extends keyof Row>(row: Row, ...names: Name[]) =>
  Object.fromEntries(Object.entries(row).filter(([name]) => !names.includes(name as Name))) as Omit<Row, Name>

/**
 * Joins a product's row with its promotion, corner label and store. The two omitted fields are
 * absent from the result, and the fields after the spread win over fields of the same name in
 * `goodsRow`.
 */
function moduleGoodsRow(product: Product, query: Record<string, any>): CmsModuleGoods {
  const promotion = promotionOf(product)
  // The `!` relies on the product's `storeId` belonging to a known store. The query goes along
  // because `storeRow` takes it as input for the row, from which the delivery and distance fields
  // below are read.
  const store = storeRow(storeById(product.storeId)!, query)
  const mark = cornerLabelUrlOf(product)
  const points = pointsPriceOf(product)
  // `distance` is divided by 1000, so 1500 becomes 1.5. The check for undefined is needed because
  // the division would otherwise give NaN. Without a corner label, `scripts` is an empty list
  // rather than undefined.
  return {
    ...omitFields(goodsRow(product), 'price', 'categoryId'),
    sellingPoints: product.sellingPoints,
    commentInfo: reviewCountAndGoodRateOf(product),
    scripts: mark ? [{ scriptIconUrl: mark, displayType: 0 }] : [],
    hermes: promotion && { hermesId: promotion.id, hermesType: promotion.type, hermesSubType: promotion.subType },
    pointVolume4sale: points && monthlySalesForPointsOf(product),
    storeRate: store.storeRate,
    merchantName: store.storeName,
    storeType: store.storeType,
    storeTypeStr: store.storeType,
    minPrice: store.minPrice,
    distributionPrice: store.distributionPrice,
    distributionTime: store.deliveryTime,
    distance: store.distance === undefined ? undefined : store.distance / 1000,
  }
}

function moduleStoreRow(store: Store, query: Record<string, any>, member?: Member): CmsStoreCard {
  // `showProduct` comes after the spread, so it is 1 whatever the request says. `deliveryTime` is
  // taken out here and goes back under the name `distributionTime`.
  const { deliveryTime: distributionTime, ...row } = storeRow(store, { ...query, showProduct: 1 }, member)
  // Cuts each product down to three fields. If the store row has no product list, the result stays
  // undefined.
  const productList = row.productList?.map(({ mpId, mpName, picUrl }) => ({ mpId, mpName, picUrl }))
  const card = omitFields(row, 'isFavorite', 'storeServiceRate', 'storeLogisticsRate', 'storeProductRate')
  return {
    ...card,
    productList,
    distributionTime,
    distributionPriceType: store.delivery && deliveryPriceTypeOf(store.delivery),
  }
}

/**
 * Picks the fields by name instead of omitting some, so a field added to `couponOfferRow` reaches
 * the app here only if it is added to these lists, too.
 */
function moduleCouponRow(offer: CouponOffer, member?: Member): Coupon {
  const { id, hermesId, title, couponType, subType, faceValue, useLimit, ...rest } = couponOfferRow(offer, member)
  const { receiveType, spentPoints, isReceive, canReceive, status } = rest
  const summary = { id, hermesId, title, couponType, subType, faceValue, useLimit }
  return { ...summary, receiveType, spentPoints, isReceive, canReceive, status }
}

/** Returns the main categories of a block's goods, by which shoppers can filter the block. */
function mainCategoriesOf(goods: Product[]) {
  // The first entry of `categoryIds` counts as the main category. The set holds each one once,
  // however many goods share it.
  const ids = new Set(goods.map(({ categoryIds }) => categoryIds[0]))
  // Filtering `categories`, rather than mapping the ids, keeps the order of that list. Names are
  // cut to four characters, so '新鲜水果蔬菜' would become '新鲜水果'.
  return categories
    .filter(({ id }) => ids.has(id))
    .map(({ id, name }) => ({ categoryId: id, categoryName: name.slice(0, 4) }))
}

const articleCategories: ArticleCategory[] = [
  {
    id: 700,
    categoryCode: 'community',
    categoryName: '社区',
    children: [
      { id: 701, categoryCode: 'community-life', categoryName: '生活指南', images: emojiPictureUrl('🍳') },
      { id: 702, categoryCode: 'community-events', categoryName: '活动公告', images: emojiPictureUrl('🎉') },
      { id: 703, categoryCode: 'community-help', categoryName: '社区帮助', images: emojiPictureUrl('💡') },
    ],
  },
]

export const alternatives = defineAlternatives({
  // A real service may give several coupons the same `hermesId`, and leave out the `id` of the first.
  'GET /api/frontapi/cms/module/coupon/list'({ data }) {
    // For an empty list `first` is undefined, but then the loop has no coupons to visit, and `?.`
    // skips the deletion.
    const [first, ...others]: Partial<Coupon>[] = data.listObj ?? []
    // A coupon whose face value is a range, such as '5~10', keeps its own `hermesId`.
    for (const coupon of others) if (!String(coupon.faceValue).includes('~')) coupon.hermesId = first.hermesId
    delete first?.id
  },
  'GET /api/frontapi/cms/category/list'({ data }) {
    // Replaces the readable codes by the ids, so 'community-life' becomes 701. Only the children
    // change, while the parent keeps its code.
    for (const category of data[0].children) category.categoryCode = category.id
  },
})

/**
 * Goods and live rooms are narrowed by `singleStoreFilter`, while stores and coupons are listed as
 * the block gives them. A live room shows the first picture of up to three of its products.
 */
export default defineServices({
  'GET /api/frontapi/cms/page/release/get': ({ query }): CmsPage | undefined => findReleasedPage(query),

  'GET /api/frontapi/cms/module/product/list': ({ query }): ModuleGoodsRows => {
    // An unknown block and a block without goods both give an empty list instead of an error.
    const goods = (findRequestedBlock(query)?.goods?.() ?? []).filter(singleStoreFilter(query))
    // A missing `categoryId` becomes NaN, which is falsy like 0, so the goods stay unfiltered.
    const wanted = Number(query.categoryId)
    const found = wanted ? goods.filter(({ categoryIds }) => categoryIds.includes(wanted)) : goods
    const rows = paginateBlockRows(found, query, (product) => moduleGoodsRow(product, query))
    // The categories come from `goods`, not from `found`. Otherwise, choosing one category would
    // remove the others from the choices. `total` does follow the chosen category.
    return { ...rows, total: found.length, navCategoryList: mainCategoriesOf(goods) }
  },
  'GET /api/frontapi/cms/module/store/list': ({ query, member }): ModuleRows<CmsStoreCard> =>
    paginateBlockRows(findRequestedBlock(query)?.stores?.(), query, (store) => moduleStoreRow(store, query, member)),
  'GET /api/frontapi/cms/module/coupon/list': ({ query, member }): ModuleRows<Coupon> =>
    paginateBlockRows(findRequestedBlock(query)?.coupons?.(), query, (offer) => moduleCouponRow(offer, member)),
  'GET /api/frontapi/cms/module/live/list': ({ query }): ModuleRows<CmsLiveRoom> =>
    paginateBlockRows(findRequestedBlock(query)?.lives?.().filter(singleStoreFilter(query)), query, (room) => ({
      id: room.id,
      status: liveStatusOf(room),
      coverImg: room.cover,
      title: room.title,
      giveLikeNum: room.likes,
      watchNum: audienceCountOf(room),
      expectStartTime: timeText(room.startTime),
      products: room.productIds.slice(0, 3).map((id) => ({ pictureUrl: productAndSkuById(id)!.product.pictures[0] })),
    })),

  // Returns the page that a mini-game asks the member to visit, and how many seconds the visit must last. The time
  // starts with this request.
  'GET /api/frontapi/cms/module/setting/get': ({ query, member }) => {
    const task = browseTasks.find(({ key }) => key === query.key)
    // A viewer who isn't logged in still gets the setting, but no visit is started for them.
    if (task && member) beginBrowseTask(member.id, task)
    return task?.setting
  },

  'GET /api/frontapi/cms/category/list': () => articleCategories,
  'GET /api/frontapi/cms/article/list': ({ query }): Article[] =>
    paginate(
      // Category 700 is the parent of all other categories, so it has the articles of all of them.
      articles.filter(({ categoryId }) => [700, categoryId].includes(Number(query.categoryId))),
      query,
    ).rows.map((article) => ({
      id: article.id,
      name: article.name,
      coverImage: articleCoverUrlOf(article),
      description: article.description,
    })),
})
