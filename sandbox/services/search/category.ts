import { listOf, defineAlternatives, pageOf, services } from '../../service'
import {
  categories,
  pointsGoods,
  pointsPriceOf,
  pointsSales,
  storeProducts,
  type Member,
  type Product,
} from '../../world'
import { idsOf, isPoints, tree } from '../category'
import { goodsRow } from '../product/info'
import { findGoods, type SearchQuery } from './find'

const row = (product: Product) => ({
  ...goodsRow(product),
  pointVolume4sale: pointsPriceOf(product) && pointsSales(product),
})

const goodsIn = (body: SearchQuery, member?: Member) =>
  Object.fromEntries(
    listOf(body.navCategoryIds ?? body.mCategoryIds).map((id) => [
      id,
      pageOf(findGoods({ ...body, navCategoryIds: id }, member), body).rows.map(row),
    ]),
  )

export const alternatives = defineAlternatives({
  // A request beyond a category's last page may return the last page again.
  'POST /search/frontapi/search/listByCategoryIds'({ data }, { body, member }) {
    if (body.pageNum > 1 && !Object.values<object[]>(data).flat().length)
      return { code: '0', data: goodsIn({ ...body, pageNum: body.pageNum - 1 }, member) }
  },
})

export default services({
  'GET /search/frontapi/searchCategory/list': ({ query }) => {
    const ids = listOf(query.navCategoryIds ?? query.mCategoryIds).map(Number)
    const storeId = query.storeIds ?? query.storeId
    const goods = storeId ? storeProducts(Number(storeId)) : undefined
    const has = goods ? idsOf(goods) : isPoints(query.pageType) ? idsOf(pointsGoods()) : undefined
    const found = categories.filter(({ id }) => ids.includes(id))
    return Object.fromEntries(found.map((category) => [category.id, tree(category, has)]))
  },

  'POST /search/frontapi/search/listByCategoryIds': ({ body, member }) => goodsIn(body, member),
})
