import type { Category as CategoryRow } from '@/api/category'
import { goodsPicture } from '../pictures/addresses'
import { listOf, services } from '../service'
import { categories, pointsGoods, storeProducts, type Category } from '../world'

export const isPoints = (pageType: unknown) => Number(pageType) === 3

/** Returns a category with its subcategories. With `has`, only subcategories with these ids are included. */
export function tree(category: Category, has?: Set<number>): CategoryRow {
  const { id, name, emoji, tone } = category
  const children = categories.filter(({ parent, id }) => parent === category.id && (!has || has.has(id)))
  return {
    id,
    name,
    pictureUrl: goodsPicture(emoji, tone),
    children: children.map((child) => tree(child, has)),
  }
}

export const idsOf = (goods: { categoryIds: number[] }[]) => new Set(goods.flatMap(({ categoryIds }) => categoryIds))

export default services({
  'GET /back-product-web/frontapi/category/first/list': ({ query }) => {
    const goods = query.storeId && Number(query.type) === 2 ? storeProducts(Number(query.storeId)) : undefined
    const has = goods ? idsOf(goods) : isPoints(query.pageType) ? idsOf(pointsGoods()) : undefined
    const found = categories.filter(({ level, id }) => level === 1 && (!has || has.has(id)))
    return { categoryList: found.map((category) => ({ ...tree(category), children: undefined })) }
  },

  'GET /back-product-web/frontapi/category/info/get': ({ query }) => {
    const ids = listOf(query.id).map(Number)
    return {
      name: categories
        .filter(({ id }) => ids.includes(id))
        .map(({ name }) => name)
        .join('、'),
    }
  },
})
