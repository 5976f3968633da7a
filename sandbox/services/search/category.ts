import { listOf, pageOf, services } from '../../service'
import { categories, pointsPriceOf, pointsSales, storeProducts, type Product } from '../../world'
import { idsOf, tree } from '../category'
import { goodsRow } from '../product/info'
import { findGoods } from '../../search/find'

const row = (product: Product) => ({
  ...goodsRow(product),
  pointVolume4sale: pointsPriceOf(product) && pointsSales(product),
})

export default services({
  'GET /search/frontapi/searchCategory/list': ({ query }) => {
    const ids = listOf(query.navCategoryIds ?? query.mCategoryIds).map(Number)
    const has = query.storeIds ? idsOf(storeProducts(Number(query.storeIds))) : undefined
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
