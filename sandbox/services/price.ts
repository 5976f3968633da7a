import type { MpPriceStock } from '@/api/price'
import { listOf, services } from '../service'
import { goodsOf, pointsPriceOf, priceOf, timeText, type Member, type Product, type Sku } from '../world'

export function priceStock(id: unknown, sku: Sku, product: Product, areaCode: unknown, member?: Member): MpPriceStock {
  const { sale, member: memberPrice, market, promotion, stock, canDeliver } = priceOf(product, sku, areaCode, member)
  const tags = promotion ? [{ tagName: promotion.title }] : []
  return {
    mpId: Number(id),
    skuId: sku.id,
    storeId: product.storeId,
    salePriceWithTax: sale,
    memberPrice,
    marketPrice: market,
    hermesPrice: promotion?.price,
    hermesPriceTag: promotion?.tag,
    hermesId: promotion?.id,
    hermesType: promotion?.type,
    hermesSubType: promotion?.subType,
    hermesStatus: promotion && 4,
    hermesStartTime: promotion && timeText(promotion.startTime),
    hermesEndTime: promotion && timeText(promotion.endTime),
    hermesStockNum: promotion?.left,
    hermesTotalStockNum: promotion?.stock,
    stockNum: canDeliver ? stock : 0,
    canAddCart: canDeliver && stock > 0,
    optionTagList: tags,
    singleTagList: tags,
  }
}

/** A product is priced by its first SKU, a SKU by itself. */
function priceList({ ids, areaCode, pricingMethod }: Record<string, any>, member?: Member): MpPriceStock[] {
  return listOf(ids).flatMap((id) => {
    const { product, sku } = goodsOf(id) ?? {}
    if (!product) return []
    const price = priceStock(id, sku ?? product.skus[0], product, areaCode, member)
    return Number(pricingMethod) === 2 ? { ...price, pointPriceVO: pointsPriceOf(product) } : price
  })
}

export default services({
  'GET /social-web/frontapi/searchresult/mp/pricestock/list': ({ query, member }) => priceList(query, member),
  'POST /social-web/frontapi/searchresult/mp/pricestock/list': ({ body, member }) => priceList(body, member),
})
