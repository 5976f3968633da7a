import type { CartInfo, CartItem, CartStore } from '@/api/cart'
import { needsLogin, refuse, services } from '../service'
import { cartLines, cartOf, goodsOf, nextId, optionText, priceOf, storeOf, toCents, type Member } from '../world'

function cartInfo(lines: typeof cartLines, areaCode: unknown, member?: Member): CartInfo {
  const stores = new Map<number, CartStore & { cartStoreHermesList: [{ itemList: CartItem[] }] }>()
  const invalidItemList: CartItem[] = []
  const cartSummary = { totalNum: 0, totalAmount: 0 }
  for (const { id, skuId, num, isChecked } of lines) {
    const { product, sku } = goodsOf(skuId) ?? {}
    if (!product || !sku) continue
    const { pays, sale, promotion, stock, canDeliver } = priceOf(product, sku, areaCode, member)
    const isPromoted = promotion?.price === pays
    const item: CartItem = {
      itemId: id,
      storeMpId: sku.id,
      parentId: product.id,
      num,
      checked: Number(isChecked),
      status: !canDeliver ? 6 : !stock ? 2 : stock < 10 ? 3 : undefined,
      picUrl: sku.picture,
      chineseName: product.name,
      attr: optionText(sku),
      price: isPromoted ? sale : pays,
      hermesPrice: isPromoted ? pays : null,
      useVipPrice: !isPromoted && pays < sale,
      stockNum: stock,
    }
    if (!canDeliver || !stock) {
      invalidItemList.push(item)
      continue
    }
    const store = stores.get(product.storeId) ?? {
      storeId: product.storeId,
      storeName: storeOf(product.storeId)!.name,
      cartStoreHermesList: [{ itemList: [] }],
    }
    stores.set(product.storeId, store)
    store.cartStoreHermesList[0].itemList.push(item)
    if (!isChecked) continue
    cartSummary.totalNum += num
    cartSummary.totalAmount = toCents(cartSummary.totalAmount + pays * num)
  }
  return { cartStoreList: stores.size ? [...stores.values()] : null, cartSummary, invalidItemList }
}

export default services({
  'GET /frontier-trade-web/frontapi/cart/info/list': ({ query, member }) =>
    cartInfo(member ? cartOf(member.id, Number(query.businessType ?? 1)) : [], query.regionCode, member),

  'GET /frontier-trade-web/frontapi/cart/count/get': ({ query, member }) =>
    member ? cartOf(member.id, Number(query.businessType ?? 1)).reduce((sum, { num }) => sum + num, 0) : 0,

  'POST /frontier-trade-web/frontapi/cart/add/update': needsLogin(({ body, member }) => {
    const { storeMpId, num } = body.detail ?? {}
    const { product, sku } = goodsOf(storeMpId) ?? {}
    if (!product || !sku) throw refuse('请选择商品规格')
    if (!(Number.isInteger(num) && num > 0)) throw refuse('请选择购买数量')
    const businessType = Number(body.businessType ?? 1)
    const line = cartOf(member.id, businessType).find(({ skuId }) => skuId === sku.id)
    const { stock, canDeliver } = priceOf(product, sku, body.addAddress?.regionCode, member)
    if (!canDeliver) throw refuse('该商品在当前区域暂不支持配送', '130191')
    if ((line?.num ?? 0) + num > stock) throw refuse('库存不足')
    if (line) line.num += num
    else
      cartLines.push({ id: nextId(cartLines), memberId: member.id, skuId: sku.id, num, isChecked: true, businessType })
  }),
})
