import { listOf, pageOf, services } from '../../service'
import { categories, pointsGoods, pointsPriceOf, pointsSales, storeProducts, type Product } from '../../world'
import { idsOf, isPoints, tree } from '../category'
import { goodsRow } from '../product/info'
import { findGoods } from './find'

const row = (product: Product) => ({
  ...goodsRow(product),
  pointVolume4sale: pointsPriceOf(product) && pointsSales(product),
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

  'POST /search/frontapi/search/listByCategoryIds': ({ body, member }) => {
    const ids = listOf(body.navCategoryIds ?? body.mCategoryIds)
    return Object.fromEntries(
      ids.map((id) => [id, pageOf(findGoods({ ...body, navCategoryIds: id }, member), body).rows.map(row)]),
    )
  },
})
