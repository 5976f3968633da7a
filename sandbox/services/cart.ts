import { needsLogin, refuse, services } from '../service'
import { cartLines, cartOf, goodsOf, nextId, priceOf } from '../world'

export default services({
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
