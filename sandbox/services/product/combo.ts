/*
 * Lists the combos of a product with the prices and stock of their parts. The handler finds the
 * product and its combos, `comboPartsWithPrices` prices the parts, and `comboRow` shapes them,
 * taking the first part as the main product.
 */
import { HermesType } from '@/api/codes/promotion'
import type { Combo as ComboRow, ComboGoods } from '@/api/product'
import { defineServices } from '../../service'
import { comboPartsWithPrices, combosOf, productAndSkuById, totalYuan, type Combo, type ComboPart } from '../../world'

const comboPartRow = ({ product, sku, level, price, sale, stock }: ComboPart): ComboGoods => ({
  storeMpId: sku.id,
  parentId: product.id,
  mpId: sku.id,
  chineseName: product.name,
  mainPictureUrl: sku.picture,
  hermesPrice: price,
  salePriceWithTax: sale,
  num: 1,
  stockNum: stock,
  attributeList: sku.values.map((attValue) => ({ attValue })),
  isMain: level === undefined,
  level,
})

function comboRow(combo: Combo, [main, ...others]: ComboPart[]): ComboRow {
  // A fixed combo is limited by its scarcest part, other combos by the main product alone. With
  // stocks of 5, 2 and 9, a fixed combo shows 2 and another shows 5.
  const all = [main, ...others]
  return {
    hermesId: combo.id,
    hermesSubType: combo.subType,
    num: all.length,
    totalPrice: totalYuan(all.map(({ price }) => price)),
    stockNum: Math.min(...(combo.subType === HermesType.fixedCombo ? all : [main]).map(({ stock }) => stock)),
    mainProductInfo: comboPartRow(main),
    productList: others.map(comboPartRow),
  }
}

export default defineServices({
  'GET /hermes-web/frontapi/common/mp/combo/list': ({ query }) => {
    // If the lookup names no variant, the first one stands in. For an unknown id, `found` stays
    // empty, so the `product!` below is never reached.
    const { product, sku = product?.skus[0] } = productAndSkuById(query.storeMpId) ?? {}
    const found = (product ? combosOf(product) : []).filter(
      ({ id }) => !query.hermesId || id === Number(query.hermesId),
    )
    const fixed = found.filter(({ subType }) => subType === HermesType.fixedCombo).length
    return {
      comboList: found.map((combo) =>
        comboRow(combo, comboPartsWithPrices(combo, { product: product!, sku: sku! }, query.areaCode)),
      ),
      fixedComboNum: fixed,
      comboShowNum: fixed,
    }
  },
})
