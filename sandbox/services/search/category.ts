/*
 * Serves category trees and the goods of several categories at once, both as objects keyed by
 * category id. Goods come from the general search, run once per category.
 */
import { toList, defineAlternatives, paginate, defineServices } from '../../service'
import {
  categories,
  pointsMallProducts,
  pointsPriceOf,
  monthlySalesForPointsOf,
  storeProducts,
  type Member,
  type Product,
} from '../../world'
import { categoryIdsOf, isPointsMallPage, categoryTree } from '../category'
import { goodsRow } from '../product/info'
import { findGoods, type SearchQuery } from './find'

const categoryGoodsRow = (product: Product) => ({
  ...goodsRow(product),
  pointVolume4sale: pointsPriceOf(product) && monthlySalesForPointsOf(product),
})

/**
 * Each category is paged on its own with the same page number, so a short category can be empty
 * while a longer one still has rows. `findGoods` prefers `navCategoryIds`, so setting it limits
 * each search to one id.
 */
const goodsByCategory = (body: SearchQuery, member?: Member) =>
  Object.fromEntries(
    toList(body.navCategoryIds ?? body.mCategoryIds).map((id) => [
      id,
      paginate(findGoods({ ...body, navCategoryIds: id }, member), body).rows.map(categoryGoodsRow),
    ]),
  )

export const alternatives = defineAlternatives({
  // For a request beyond a category's last page, a real service may send the last page again.
  'POST /search/frontapi/search/listByCategoryIds'({ data }, { body, member }) {
    // One category with rows is enough to keep the normal answer. If page 3 is empty for all of
    // them, page 2 is sent.
    if (body.pageNum > 1 && !Object.values<object[]>(data).flat().length)
      return { code: '0', data: goodsByCategory({ ...body, pageNum: body.pageNum - 1 }, member) }
  },
})

export default defineServices({
  'GET /search/frontapi/searchCategory/list': ({ query }) => {
    // Ids in `categories` are numbers and `includes` compares strictly, so '12' would never match
    // 12.
    const ids = toList(query.navCategoryIds ?? query.mCategoryIds).map(Number)
    const storeId = query.storeIds ?? query.storeId
    const goods = storeId ? storeProducts(Number(storeId)) : undefined
    // A store takes precedence over the points mall. Without either, `undefined` is passed on
    // instead of a set of ids.
    const shownCategoryIds = goods
      ? categoryIdsOf(goods)
      : isPointsMallPage(query.pageType)
        ? categoryIdsOf(pointsMallProducts())
        : undefined
    // Unknown ids are left out of the answer, without an error.
    const found = categories.filter(({ id }) => ids.includes(id))
    return Object.fromEntries(found.map((category) => [category.id, categoryTree(category, shownCategoryIds)]))
  },

  'POST /search/frontapi/search/listByCategoryIds': ({ body, member }) => goodsByCategory(body, member),
})
