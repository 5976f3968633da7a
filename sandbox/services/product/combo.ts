import { HermesType } from '@/api/codes/promotion'
import type { Combo as ComboRow, ComboGoods } from '@/api/product'
import { services } from '../../service'
import { comboParts, combosOf, goodsOf, totalYuan, type Combo, type ComboPart } from '../../world'

const partRow = ({ product, sku, level, price, sale, stock }: ComboPart): ComboGoods => ({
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
  const all = [main, ...others]
  return {
    hermesId: combo.id,
    hermesSubType: combo.subType,
    num: all.length,
    totalPrice: totalYuan(all.map(({ price }) => price)),
    stockNum: Math.min(...(combo.subType === HermesType.fixedCombo ? all : [main]).map(({ stock }) => stock)),
    mainProductInfo: partRow(main),
    productList: others.map(partRow),
  }
}

export default services({
  'GET /hermes-web/frontapi/common/mp/combo/list': ({ query }) => {
    const { product, sku = product?.skus[0] } = goodsOf(query.storeMpId) ?? {}
    const found = (product ? combosOf(product) : []).filter(
      ({ id }) => !query.hermesId || id === Number(query.hermesId),
    )
    const fixed = found.filter(({ subType }) => subType === HermesType.fixedCombo).length
    return {
      comboList: found.map((combo) =>
        comboRow(combo, comboParts(combo, { product: product!, sku: sku! }, query.areaCode)),
      ),
      fixedComboNum: fixed,
      comboShowNum: fixed,
    }
  },
})
