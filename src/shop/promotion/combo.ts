import type { CombineChoice } from '@/api/checkout'
import { HermesType } from '@/api/codes/promotion'
import type { Combo, ComboGoods, PackageHermes } from '@/api/product'
import type { Id } from '@/api/types'
import { productParams } from '@/shop/goods/product-params'
import { limitOrInfinity } from '@/utils/limit-or-infinity'
import { toCents } from '@/utils/amounts'
import { sameId } from '@/utils/same-id'

/**
 * Result of the popup in which a combo is put together. A combo is a main product that is sold together with other
 * products, its parts. The shopper buys `num` such sets.
 */
export interface ComboChoice {
  storeMpId: Id
  num: number
  checked: CombineChoice[]
}

export const isFixedCombo = ({ hermesSubType }: Combo) => hermesSubType === HermesType.fixedCombo

/**
 * Returns how many pieces of a product can be in each of `sets` sets of a combo, so that the stock is enough for all of
 * them. Infinity if the stock isn't known.
 */
export const availablePiecesPerSet = ({ stockNum }: ComboGoods, sets: number) =>
  Math.floor(limitOrInfinity(stockNum) / sets)

/**
 * Whether the stock of one part of a combo is too small for `sets` sets of the combo. A fixed combo needs `goods.num`
 * pieces in each set, any other combo at least one.
 */
export const isPartSoldOut = (goods: ComboGoods, isFixed: boolean, sets = 1) =>
  availablePiecesPerSet(goods, sets) < ((isFixed && goods.num) || 1)

/**
 * Whether the stock is too small for `sets` sets of the combo. Counts the main product and, in a fixed combo, all other
 * parts.
 */
export const isComboSoldOut = (combo: Combo, sets = 1) =>
  isPartSoldOut(combo.mainProductInfo, false, sets) ||
  (isFixedCombo(combo) && combo.productList.some((goods) => isPartSoldOut(goods, true, sets)))

/** Returns the parts of a combo by group, as the popup shows them. */
export function comboGroups({ productList }: Combo) {
  const levelOf = ({ level }: ComboGoods) => String(level ?? '')
  const levels = [...new Set(productList.map(levelOf))].sort((a, b) => Number(a) - Number(b))
  return levels.map((level) => ({ level, goods: productList.filter((one) => levelOf(one) === level) }))
}

/**
 * Returns the parts of one set. A fixed combo contains all its parts. Any other combo contains the parts in `checked`
 * that are still in stock, with no more pieces than the stock allows.
 */
export function partsPerSet(combo: Combo, checked: Pick<CombineChoice, 'storeMpId' | 'num'>[], sets: number) {
  const toChoice = ({ level, storeMpId }: ComboGoods, num: number): CombineChoice => ({
    groupLevel: level,
    storeMpId,
    num,
  })
  if (isFixedCombo(combo)) return combo.productList.map((goods) => toChoice(goods, goods.num || 1))
  return checked.flatMap(({ storeMpId, num }) => {
    const goods = combo.productList.find((one) => sameId(one.storeMpId, storeMpId))
    const maxPieces = goods ? availablePiecesPerSet(goods, sets) : 0
    return goods && maxPieces > 0 ? [toChoice(goods, Math.min(num || 1, maxPieces))] : []
  })
}

/** Returns the price in yuan of all sets of a combo that the shopper buys. */
export function comboAmount(combo: Combo, parts: CombineChoice[], sets: number) {
  if (isFixedCombo(combo)) return (toCents(combo.totalPrice) * sets) / 100
  const priceById = new Map(combo.productList.map(({ storeMpId, hermesPrice }) => [String(storeMpId), hermesPrice]))
  const partsPrice = parts.reduce(
    (sum, { storeMpId, num }) => sum + toCents(priceById.get(String(storeMpId))!) * num,
    0,
  )
  return ((toCents(combo.mainProductInfo.hermesPrice) + partsPrice) * sets) / 100
}

/** Returns the chosen parts of a combo in the form that the cart's service expects. */
export function packageHermesOf(combo: Combo, parts: CombineChoice[]): PackageHermes {
  const countById = new Map(parts.map(({ storeMpId, num }) => [String(storeMpId), num]))
  const groupList = comboGroups(combo).map(({ level, goods }) => ({
    level,
    packageList: goods
      .filter(({ storeMpId }) => countById.has(String(storeMpId)))
      .map(({ storeMpId }) => ({ storeMpId, num: countById.get(String(storeMpId))! })),
  }))
  return { hermesId: combo.hermesId, groupList: groupList.filter(({ packageList }) => packageList.length) }
}

/** Returns the page of a product in a combo, with the data that are already known. */
export const comboGoodsPage = ({ parentId, storeMpId, chineseName, mainPictureUrl, salePriceWithTax }: ComboGoods) => ({
  name: 'ProductDetail' as const,
  params: productParams(storeMpId, parentId),
  given: { mpName: chineseName, picUrl: mainPictureUrl, salePriceWithTax },
})
