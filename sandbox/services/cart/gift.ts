import type { CartGiftLine } from '@/api/cart'
import { needsLogin, refuse, services, type MemberCall } from '../../service'
import { cartExtras, dealOf, dropRows, goodsOf, nextId, priceOf, type CartExtra } from '../../world'

/** The goods to choose from, with what is chosen already. */
const choiceOf =
  (list: 'giftList' | 'exchangeList') =>
  ({ query, member }: MemberCall) => {
    const deal = dealOf(query.hermesId)
    if (!deal) throw refuse('活动已结束')
    const numOf = (skuId: number) =>
      cartExtras.find((extra) => extra.memberId === member.id && extra.dealId === deal.id && extra.skuId === skuId)?.num
    const goods = (deal.extras ?? []).map(({ skuId, price, most }) => ({
      mpId: skuId,
      mpName: goodsOf(skuId)!.product.name,
      picUrl: goodsOf(skuId)!.sku!.picture,
      changeBuyPrice: price,
      checked: Number(!!numOf(skuId)),
      giftNum: 1,
      checkedNum: numOf(skuId),
      refId: deal.id,
      availableQuantity: priceOf(goodsOf(skuId)!.product, goodsOf(skuId)!.sku!, query.areaCode).stock,
      changeBuyNum: most,
    }))
    const terms = {
      tagName: deal.tag,
      tagDesc: `满${deal.steps[0].least}元可选${deal.kinds}种`,
      giftLineLimit: deal.kinds,
    }
    return { overLimit: 0, hermesList: [{ ...terms, isAvailable: 1, [list]: goods }], disableList: [] }
  }

/** A number of 0 takes out one; every other list takes the place of what was chosen. */
function choose({ body, member }: MemberCall) {
  const deal = dealOf(body.hermesId)
  if (!deal) throw refuse('活动已结束')
  const businessType = Number(body.businessType ?? 1)
  const chosen: CartGiftLine[] = body.giftList ?? body.exchangeList ?? []
  if (new Set(chosen.map(({ storeMpId }) => String(storeMpId))).size < chosen.length) throw refuse('请勿重复选择')
  if (chosen.length > (deal.kinds ?? 0)) throw refuse(`最多只可选择${deal.kinds}种商品哦~`)
  for (const { storeMpId, num } of chosen) {
    const extra = deal.extras?.find(({ skuId }) => skuId === Number(storeMpId))
    if (!extra) throw refuse('该商品不在活动中')
    if (!Number.isInteger(Number(num)) || num < 0 || num > extra.most) throw refuse(`该商品最多可选${extra.most}件`)
  }
  const isOfDeal = (extra: CartExtra) =>
    extra.memberId === member.id && extra.dealId === deal.id && extra.businessType === businessType
  const dropped = chosen.filter(({ num }) => !num).map(({ storeMpId }) => Number(storeMpId))
  dropRows(cartExtras, (extra) => isOfDeal(extra) && (!dropped.length || dropped.includes(extra.skuId)))
  if (dropped.length) return
  for (const { storeMpId, num } of chosen)
    cartExtras.push({
      id: nextId(cartExtras),
      memberId: member.id,
      businessType,
      dealId: deal.id,
      skuId: Number(storeMpId),
      num: Number(num),
    })
}

export default services({
  'GET /frontier-trade-web/frontapi/cart/gift/hermes/list': needsLogin(choiceOf('giftList')),
  'GET /frontier-trade-web/frontapi/cart/exchange/hermes/list': needsLogin(choiceOf('exchangeList')),
  'POST /frontier-trade-web/frontapi/cart/gift/edit/update': needsLogin(choose),
})
