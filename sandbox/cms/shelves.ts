import { HermesType } from '@/api/codes/promotion'
import { categories, products, promotions, seckills, type Product } from '../world'
import { categoryNamed } from './blocks'

const bestSellers = () => products.toSorted((a, b) => b.monthlySales - a.monthlySales)

/** Returns the goods of these categories, best sellers first. */
export function ofCategories(...names: string[]) {
  const ids = names.map((name) => categoryNamed(name).id)
  return bestSellers().filter(({ categoryIds }) => categoryIds.some((id) => ids.includes(id)))
}

const of = (ids: number[]) => products.filter(({ id }) => ids.includes(id))
export const discounted = () =>
  of(promotions().flatMap(({ type, productIds }) => (type === HermesType.discount ? productIds : [])))
export const inSeckill = () => of(seckills()[0].productIds)

/** Returns all goods, mixed: the best seller of each top category, then the second of each, and so on. */
export function mixed(): Product[] {
  const parts = categories
    .filter(({ level }) => level === 1)
    .map(({ id }) => bestSellers().filter(({ categoryIds }) => categoryIds[0] === id))
  const longest = Math.max(...parts.map(({ length }) => length))
  return Array.from({ length: longest }, (_, index) => parts.flatMap((part) => part[index] ?? [])).flat()
}
