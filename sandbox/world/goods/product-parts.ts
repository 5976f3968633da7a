import { productByName, type Product, type Sku } from './goods'
import { stockOf } from './price'

export interface DishIngredient {
  id: number
  name: string
  price: number
  stock: number
}

export const ingredientGroupsOf = ({ id, extras = [] }: Product) =>
  extras.map(({ name, most, items }, groupIndex) => {
    const groupId = id * 100 + groupIndex * 10
    return {
      id: groupId,
      name,
      most,
      items: items.map(({ name, price, isSoldOut }, index): DishIngredient => ({
        id: groupId + index + 1,
        name,
        price,
        stock: isSoldOut ? 0 : 99,
      })),
    }
  })

export interface SetPart {
  product: Product
  sku: Sku
  /** Number of pieces of this product in one set. */
  num: number
  /** Surcharge in yuan for this product, which is added to the price of the set. */
  extra: number
  /** Number of sets for which this product's stock is enough. */
  stock: number
}

export const groupsOfProductSet = ({ id, set }: Product, areaCode?: unknown) =>
  (set?.groups ?? []).map(({ name, pick, items }, groupIndex) => ({
    id: id * 100 + groupIndex + 1,
    name,
    pick,
    items: items.map(({ goods, num = 1, extra = 0 }): SetPart => {
      const product = productByName(goods)
      const [sku] = product.skus
      return { product, sku, num, extra, stock: Math.floor(stockOf(product, sku, areaCode) / num) }
    }),
  }))

/**
 * Returns the goods that a set contains until the shopper has chosen: the first ones of each group that are in stock.
 * Sets without a choice contain all their goods.
 */
export const defaultPartsOfProductSet = (product: Product, areaCode?: unknown) =>
  groupsOfProductSet(product, areaCode).flatMap(({ pick, items }) =>
    (product.set!.isChosen ? items.filter(({ stock }) => stock > 0) : items).slice(0, pick),
  )
