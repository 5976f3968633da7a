import type { PickingCard, PickingCardPage } from '@/api/picking-card'
import { openField } from '../field-key'
import { needsLogin, pageOf, refuse, services, type Call } from '../service'
import { goodsOf, isPickable, now, pickingCardOf, pickingCards, type PickingCard as Card } from '../world'

function cardRow(card: Card): PickingCard {
  const { product, sku } = goodsOf(card.skuId)!
  return {
    cardCode: card.code,
    cardMpName: product.name,
    giftMpPictureUrl: sku!.picture,
    bindTime: card.boundAt,
    expiredTime: card.endTime,
    status: card.usedAt ? 2 : isPickable(card) ? undefined : 3,
    hasBind: Number(!!card.memberId),
    expired: Number(card.endTime <= now()),
  }
}

function cardBehind({ body }: Call): Card {
  const password = openField(body.cardPwd).trim()
  const card = pickingCards.find((card) => card.password === password)
  if (!card) throw refuse('卡密错误，请重新输入')
  return card
}

export default services({
  'GET /membra-web/frontapi/mypickingcard/card/list': needsLogin(({ query, member }): PickingCardPage => {
    const own = pickingCards.filter(({ memberId }) => memberId === member.id)
    const shown = own.filter((card) => isPickable(card) === (Number(query.canUse) === 1))
    const availableCount = own.filter(isPickable).length
    return {
      cardInfoList: { list: pageOf(shown, query).rows.map(cardRow), total: shown.length },
      availableCount,
      unavailableCount: own.length - availableCount,
    }
  }),
  'POST /membra-web/frontapi/mypickingcard/card/get': needsLogin((call) => cardRow(cardBehind(call))),
  'POST /membra-web/frontapi/mypickingcard/bind/add': needsLogin((call) => {
    const card = cardBehind(call)
    if (card.memberId) throw refuse('该提货卡已被绑定')
    if (!isPickable(card)) throw refuse('该提货卡已过期')
    Object.assign(card, { memberId: call.member.id, boundAt: now() })
  }),

  'GET /frontier-trade-web/frontapi/card/product/get': needsLogin(({ query, member }) => {
    const card = pickingCardOf(query.cardCode, member.id)
    if (!card || !isPickable(card)) throw refuse('提货卡已使用或已过期')
    return { storeMpId: card.skuId, typeOfProduct: 0 }
  }),
})
