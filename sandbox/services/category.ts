/*
 * Builds category lists for the app from the world's flat table, in which a row names its parent.
 * The first-level list is narrowed to categories in use when the query names a store or the points
 * mall, and is unnarrowed otherwise. The other request turns ids into joined names.
 */
import type { Category as CategoryRow } from '@/api/category'
import { CmsPageType } from '@/api/codes/page'
import { productPictureUrl } from '../pictures/picture-urls'
import { toList, defineServices } from '../service'
import { categories, pointsMallProducts, storeProducts, type Category } from '../world'

export const isPointsMallPage = (pageType: unknown) => Number(pageType) === CmsPageType.pointsMall

/**
 * Returns a category with its subcategories. With `shownCategoryIds`, only subcategories with these ids are included.
 */
export function categoryTree(category: Category, shownCategoryIds?: Set<number>): CategoryRow {
  // The filter below has its own `id`, the child's, which hides this one; hence the parent check
  // reads `category.id`.
  const { id, name, emoji, tone } = category
  const children = categories.filter(
    ({ parent, id }) => parent === category.id && (!shownCategoryIds || shownCategoryIds.has(id)),
  )
  return {
    id,
    name,
    pictureUrl: productPictureUrl(emoji, tone),
    children: children.map((child) => categoryTree(child, shownCategoryIds)),
  }
}

export const categoryIdsOf = (goods: { categoryIds: number[] }[]) =>
  new Set(goods.flatMap(({ categoryIds }) => categoryIds))

export default defineServices({
  'GET /back-product-web/frontapi/category/first/list': ({ query }) => {
    const goods = query.storeId && Number(query.type) === 2 ? storeProducts(Number(query.storeId)) : undefined
    // Undefined means no limit, while an empty set is a limit that nothing meets: a store without
    // products gets an empty list.
    const shownCategoryIds = goods
      ? categoryIdsOf(goods)
      : isPointsMallPage(query.pageType)
        ? categoryIdsOf(pointsMallProducts())
        : undefined
    const found = categories.filter(({ level, id }) => level === 1 && (!shownCategoryIds || shownCategoryIds.has(id)))
    return { categoryList: found.map((category) => ({ ...categoryTree(category), children: undefined })) }
  },

  'GET /back-product-web/frontapi/category/info/get': ({ query }) => {
    // Unknown ids are skipped, and names come in table order, not in the order asked.
    const ids = toList(query.id).map(Number)
    return {
      name: categories
        .filter(({ id }) => ids.includes(id))
        .map(({ name }) => name)
        .join('、'),
    }
  },
})
