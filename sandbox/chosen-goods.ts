import { HermesType } from '@/api/codes/promotion'
import type { CartLineChoice } from '@/api/product'
import { refuse } from './service'
import {
  comboPartsWithPrices,
  combosOf,
  ingredientGroupsOf,
  groupsOfProductSet,
  totalYuan,
  defaultPartsOfProductSet,
  type Combo,
  type ComboPart,
  type DishIngredient,
  type Product,
  type SetPart,
  type Sku,
} from './world'

/**
 * Ids of the goods that are bought together with a product: extras of a dish, parts of a set, and the other goods of a
 * combo (products that are sold together at a lower price).
 */
export interface GoodsChoice {
  extras?: number[]
  parts?: number[]
  combo?: { id: number; parts: { skuId: number; num: number }[] }
}

export interface ChosenGoods {
  extras: DishIngredient[]
  parts: SetPart[]
  combo?: Combo
  comboParts: (ComboPart & { num: number })[]
  /** Amount in yuan that the chosen extras and dearer parts of a set add to the product's own price. */
  extraPrice: number
  /** Price in yuan of the whole combo, including the main product. */
  comboPrice?: number
  /**
   * Number of pieces that can be bought, limited by the stock of the chosen extras, parts and combo goods. `Infinity`
   * if none are chosen.
   */
  stock: number
}

const storeMpIdsOf = (list: { storeMpId: unknown }[] = []) => list.map(({ storeMpId }) => Number(storeMpId))

export const readGoodsChoice = (detail: Partial<CartLineChoice>): GoodsChoice => {
  const { materialGroupList = [], combinationGroupList = [], packageHermes } = detail
  const extras = materialGroupList.flatMap(({ materialList }) => storeMpIdsOf(materialList))
  const parts = combinationGroupList.flatMap(({ combinationList }) => storeMpIdsOf(combinationList))
  const combo = packageHermes && {
    id: Number(packageHermes.hermesId),
    parts: packageHermes.groupList.flatMap(({ packageList }) =>
      packageList.map(({ storeMpId, num }) => ({ skuId: Number(storeMpId), num: Number(num) })),
    ),
  }
  return {
    extras: extras.length ? extras.toSorted() : undefined,
    parts: parts.length ? parts.toSorted() : undefined,
    combo: combo ?? undefined,
  }
}

function findChosenExtras(product: Product, wanted: number[]) {
  const groups = ingredientGroupsOf(product)
  const found = groups.flatMap(({ items }) => items.filter(({ id }) => wanted.includes(id)))
  if (found.length !== wanted.length) throw refuse('所选加料已下架，请重新选择')
  for (const { name, most, items } of groups)
    if (items.filter(({ id }) => wanted.includes(id)).length > most) throw refuse(`${name}最多可以选${most}件哦～`)
  return found
}

function findChosenParts(product: Product, wanted: number[], areaCode: unknown) {
  if (!product.set) return []
  if (!product.set.isChosen) return defaultPartsOfProductSet(product, areaCode)
  return groupsOfProductSet(product, areaCode).flatMap(({ name, pick, items }) => {
    const found = items.filter(({ sku }) => wanted.includes(sku.id))
    if (found.length !== pick) throw refuse(`请选择${name}（必选${pick}件）~`)
    return found
  })
}

function findChosenCombo(product: Product, sku: Sku, wanted: NonNullable<GoodsChoice['combo']>, areaCode: unknown) {
  const combo = combosOf(product).find(({ id }) => id === wanted.id)
  if (!combo) throw refuse('该套餐已结束')
  const [main, ...others] = comboPartsWithPrices(combo, { product, sku }, areaCode)
  const found =
    combo.subType === HermesType.fixedCombo
      ? others.map((part) => ({ ...part, num: 1 }))
      : wanted.parts.map(({ skuId, num }) => {
          const part = others.find(({ sku }) => sku.id === skuId)
          if (!part || !(Number.isInteger(num) && num > 0)) throw refuse('套餐内容已变化，请重新选择')
          return { ...part, num }
        })
  if (!found.length) throw refuse('请选择搭配的商品')
  return { combo, comboParts: [{ ...main, num: 1 }, ...found] }
}

/**
 * Finds the chosen extras, parts and combo goods. Throws a refusal if some are no longer sold, or if the choice breaks
 * a rule, such as too many extras.
 */
export function findChosenGoods(product: Product, sku: Sku, choice: GoodsChoice, areaCode?: unknown): ChosenGoods {
  const extras = findChosenExtras(product, choice.extras ?? [])
  const parts = findChosenParts(product, choice.parts ?? [], areaCode)
  const { combo, comboParts } = choice.combo
    ? findChosenCombo(product, sku, choice.combo, areaCode)
    : { combo: undefined, comboParts: [] }
  return {
    extras,
    parts,
    combo,
    comboParts,
    extraPrice: totalYuan([...extras.map(({ price }) => price), ...parts.map(({ extra }) => extra)]),
    comboPrice: combo && totalYuan(comboParts.map(({ price, num }) => price * num)),
    stock: Math.min(
      ...[...extras, ...parts].map(({ stock }) => stock),
      ...comboParts.map(({ stock, num }) => Math.floor(stock / num)),
    ),
  }
}
