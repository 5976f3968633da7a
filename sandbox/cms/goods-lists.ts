import { HermesType } from '@/api/codes/promotion'
import { categories, products, discountsAndPreSales, currentAndNextSeckills, type Product } from '../world'
import { categoryByName } from './blocks'

const productsBySales = () => products.toSorted((a, b) => b.monthlySales - a.monthlySales)

/** Returns the goods in the categories with these names, best sellers first. */
export function goodsOfCategories(...names: string[]) {
  const ids = names.map((name) => categoryByName(name).id)
  return productsBySales().filter(({ categoryIds }) => categoryIds.some((id) => ids.includes(id)))
}

const productsWithIds = (ids: number[]) => products.filter(({ id }) => ids.includes(id))
export const discountedGoods = () =>
  productsWithIds(
    discountsAndPreSales().flatMap(({ type, productIds }) => (type === HermesType.discount ? productIds : [])),
  )
export const seckillGoods = () => productsWithIds(currentAndNextSeckills()[0].productIds)

/** Returns all goods, mixed: the best seller of each top category, then the second of each, and so on. */
export function mixedGoods(): Product[] {
  const productsByCategory = categories
    .filter(({ level }) => level === 1)
    .map(({ id }) => productsBySales().filter(({ categoryIds }) => categoryIds[0] === id))
  const longest = Math.max(...productsByCategory.map(({ length }) => length))
  return Array.from({ length: longest }, (_, index) =>
    productsByCategory.flatMap((categoryProducts) => categoryProducts[index] ?? []),
  ).flat()
}
