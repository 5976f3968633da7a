import type { CombineChoice } from '@/api/checkout'
import { HermesType } from '@/api/codes/promotion'
import type { Combo, ComboGoods, PackageHermes } from '@/api/product'
import type { Id } from '@/api/types'
import { productParams } from '@/shop/goods/product-params'
import { asLimit } from '@/utils/as-limit'
import { toCents } from '@/utils/cents'
import { sameId } from '@/utils/same-id'

/** What the popup hands back: `num` sets of the main product, each with the chosen parts. */
export interface ComboChoice {
  storeMpId: Id
  num: number
  checked: CombineChoice[]
}

export const isFixedCombo = ({ hermesSubType }: Combo) => hermesSubType === HermesType.fixedCombo

/** How many pieces each of so many sets can have: any number, as long as nobody knows how many there are. */
export const piecesPerSet = ({ stockNum }: ComboGoods, sets: number) => Math.floor(asLimit(stockNum) / sets)

/** There is too little of a part for so many sets; of a picked part, one piece in each is enough. */
export const isPartSoldOut = (goods: ComboGoods, isFixed: boolean, sets = 1) =>
  piecesPerSet(goods, sets) < ((isFixed && goods.num) || 1)

/** A part that has run out, the main product or one that belongs to every set. */
export const isComboSoldOut = (combo: Combo, sets = 1) =>
  isPartSoldOut(combo.mainProductInfo, false, sets) ||
  (isFixedCombo(combo) && combo.productList.some((goods) => isPartSoldOut(goods, true, sets)))

/** The parts by the group that they are chosen from. */
export function comboGroups({ productList }: Combo) {
  const levelOf = ({ level }: ComboGoods) => String(level ?? '')
  const levels = [...new Set(productList.map(levelOf))].sort((a, b) => Number(a) - Number(b))
  return levels.map((level) => ({ level, goods: productList.filter((one) => levelOf(one) === level) }))
}

/** A fixed combo has all its parts; else those chosen before, as far as they are still there. */
export function comboParts(combo: Combo, checked: Pick<CombineChoice, 'storeMpId' | 'num'>[], sets: number) {
  const partOf = ({ level, storeMpId }: ComboGoods, num: number): CombineChoice => ({
    groupLevel: level,
    storeMpId,
    num,
  })
  if (isFixedCombo(combo)) return combo.productList.map((goods) => partOf(goods, goods.num || 1))
  return checked.flatMap(({ storeMpId, num }) => {
    const goods = combo.productList.find((one) => sameId(one.storeMpId, storeMpId))
    const most = goods ? piecesPerSet(goods, sets) : 0
    return goods && most > 0 ? [partOf(goods, Math.min(num || 1, most))] : []
  })
}

/** In yuan, for all sets. */
export function comboAmount(combo: Combo, parts: CombineChoice[], sets: number) {
  if (isFixedCombo(combo)) return (toCents(combo.totalPrice) * sets) / 100
  const priceOf = new Map(combo.productList.map(({ storeMpId, hermesPrice }) => [String(storeMpId), hermesPrice]))
  const ofParts = parts.reduce((sum, { storeMpId, num }) => sum + toCents(priceOf.get(String(storeMpId))!) * num, 0)
  return ((toCents(combo.mainProductInfo.hermesPrice) + ofParts) * sets) / 100
}

/** The chosen parts as the cart takes them. */
export function packageHermesOf(combo: Combo, parts: CombineChoice[]): PackageHermes {
  const numOf = new Map(parts.map(({ storeMpId, num }) => [String(storeMpId), num]))
  const groupList = comboGroups(combo).map(({ level, goods }) => ({
    level,
    packageList: goods
      .filter(({ storeMpId }) => numOf.has(String(storeMpId)))
      .map(({ storeMpId }) => ({ storeMpId, num: numOf.get(String(storeMpId))! })),
  }))
  return { hermesId: combo.hermesId, groupList: groupList.filter(({ packageList }) => packageList.length) }
}

/** The page of one of its goods, which shows at once what is known here. */
export const comboGoodsPage = ({ parentId, storeMpId, chineseName, mainPictureUrl, salePriceWithTax }: ComboGoods) => ({
  name: 'ProductDetail' as const,
  params: productParams(storeMpId, parentId),
  given: { mpName: chineseName, picUrl: mainPictureUrl, salePriceWithTax },
})
