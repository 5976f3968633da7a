import type { CartGiftLine } from '@/api/cart'
import { needsLogin, refuse, services, type MemberCall } from '../../service'
import { cartExtras, dealOf, dropRows, goodsOf, nextId, type CartExtra } from '../../world'

/** The goods to choose from, with what is chosen already. */
const choiceOf =
  (list: 'giftList' | 'exchangeList') =>
  ({ query, member }: MemberCall) => {
    const deal = dealOf(query.hermesId)
    if (!deal) throw refuse('活动已结束')
    const numOf = (skuId: number) =>
      cartExtras.find((extra) => extra.memberId === member.id && extra.dealId === deal.id && extra.skuId === skuId)?.num
    const goods = (deal.extras ?? []).map(({ skuId, price }) => ({
      mpId: skuId,
      mpName: goodsOf(skuId)!.product.name,
      picUrl: goodsOf(skuId)!.sku!.picture,
      changeBuyPrice: price,
      checked: Number(!!numOf(skuId)),
      giftNum: numOf(skuId) ?? 1,
      refId: deal.id,
      availableQuantity: 1,
    }))
    const terms = { tagName: deal.tag, tagDesc: `满${deal.steps[0].least}元可选1件`, giftLineLimit: 1, isAvailable: 1 }
    return { overLimit: 0, hermesList: [{ ...terms, [list]: goods }], disableList: [] }
  }

/** A number of 0 takes out one; every other list takes the place of what was chosen. */
function choose({ body, member }: MemberCall) {
  const deal = dealOf(body.hermesId)
  if (!deal) throw refuse('活动已结束')
  const businessType = Number(body.businessType ?? 1)
  const chosen: CartGiftLine[] = body.giftList ?? body.exchangeList ?? []
  const isOfDeal = (extra: CartExtra) =>
    extra.memberId === member.id && extra.dealId === deal.id && extra.businessType === businessType
  const dropped = chosen.filter(({ num }) => !num).map(({ storeMpId }) => Number(storeMpId))
  dropRows(cartExtras, (extra) => isOfDeal(extra) && (!dropped.length || dropped.includes(extra.skuId)))
  if (dropped.length) return
  if (chosen.length > 1 || chosen.some(({ num }) => num !== 1)) throw refuse('最多可选1件')
  for (const { storeMpId } of chosen) {
    const skuId = Number(storeMpId)
    if (!deal.extras?.some((extra) => extra.skuId === skuId)) throw refuse('该商品不在活动中')
    cartExtras.push({ id: nextId(cartExtras), memberId: member.id, businessType, dealId: deal.id, skuId, num: 1 })
  }
}

export default services({
  'GET /frontier-trade-web/frontapi/cart/gift/hermes/list': needsLogin(choiceOf('giftList')),
  'GET /frontier-trade-web/frontapi/cart/exchange/hermes/list': needsLogin(choiceOf('exchangeList')),
  'POST /frontier-trade-web/frontapi/cart/gift/edit/update': needsLogin(choose),
})
