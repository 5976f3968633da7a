import { HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import { productByName, productAndSkuById, type Product, type Sku } from '../goods/goods'
import { priceOf } from '../goods/price'
import { roundYuan } from '../tools/money'

/** Offer of a main product together with other products, for less than they cost separately. */
export interface Combo {
  id: number
  /** `fixedCombo`: the products are always the same. `chosenCombo`: the shopper picks some from each group. */
  subType: HermesTypeOf<'fixedCombo' | 'chosenCombo'>
  name: string
  mainId: number
  parts: { productId: number; level: number }[]
}

const makeCombo = (
  id: number,
  subType: Combo['subType'],
  name: string,
  main: string,
  ...groups: string[][]
): Combo => ({
  id,
  subType,
  name,
  mainId: productByName(main).id,
  parts: groups.flatMap((goods, groupIndex) =>
    goods.map((name) => ({ productId: productByName(name).id, level: groupIndex + 1 })),
  ),
})

export const combos = [
  makeCombo(1100001, HermesType.fixedCombo, '开火套餐', '麦饭石不粘平底锅', ['鸡翅木筷子', '洗碗海绵擦']),
  makeCombo(1100002, HermesType.fixedCombo, '厨房焕新套餐', '麦饭石不粘平底锅', [
    '大马士革主厨刀',
    '骨瓷餐盘套装',
    '玻璃密封罐',
  ]),
  makeCombo(
    1100003,
    HermesType.chosenCombo,
    '自己配一套',
    '麦饭石不粘平底锅',
    ['鸡翅木筷子', '玻璃密封罐', '洗碗海绵擦'],
    ['珐琅铸铁锅', '骨瓷餐盘套装'],
  ),
  makeCombo(1100004, HermesType.fixedCombo, '周末出发套餐', '全自动露营帐篷', ['强光露营手电', '户外指南针']),
  makeCombo(
    1100005,
    HermesType.chosenCombo,
    '营地随心配',
    '全自动露营帐篷',
    ['强光露营手电', '户外指南针'],
    ['便携路亚竿套装', '大型软体风筝'],
  ),
  makeCombo(1100006, HermesType.fixedCombo, '下午茶套餐', '挂耳咖啡', ['黄油曲奇礼盒', '72%黑巧克力']),
]

export const combosOf = ({ id }: Product) => combos.filter(({ mainId }) => mainId === id)

const [mainFactor, partFactor] = [0.95, 0.8]

export interface ComboPart {
  product: Product
  sku: Sku
  /** Number of the combo's group to which the product belongs. Missing for the main product. */
  level?: number
  price: number
  sale: number
  stock: number
}

/** Returns the products of a combo with their prices in it. The main product comes first. */
export function comboPartsWithPrices(
  combo: Combo,
  main: { product: Product; sku: Sku },
  areaCode?: unknown,
): ComboPart[] {
  const makePartWithPrice = (product: Product, sku: Sku, factor: number, level?: number): ComboPart => {
    const { pays, sale, stock, canDeliver } = priceOf(product, sku, areaCode)
    return { product, sku, level, price: Math.min(pays, roundYuan(sale * factor)), sale, stock: canDeliver ? stock : 0 }
  }
  const others = combo.parts.map(({ productId, level }) => {
    const { product } = productAndSkuById(productId)!
    return makePartWithPrice(product, product.skus[0], partFactor, level)
  })
  return [makePartWithPrice(main.product, main.sku, mainFactor), ...others]
}
