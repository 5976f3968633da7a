import { cardStatuses } from '@/api/codes/card'
import type { PickingCard, PickingCardPage } from '@/api/picking-card'
import { productTypes } from '@/api/codes/product'
import { bindCard, cardBehind, onlyRowsLater, termsOf } from './bind-card'
import { needsLogin, defineAlternatives, pageOf, refuse, services } from '../service'
import { goodsOf, isPickable, pickingCardOf, pickingCards, pickingCardsOf, type PickingCard as Card } from '../world'

function cardRow(card: Card): PickingCard {
  const { product, sku } = goodsOf(card.skuId)!
  return {
    ...termsOf(card),
    cardCode: card.code,
    cardMpName: product.name,
    giftMpPictureUrl: sku!.picture,
    status: card.usedAt ? cardStatuses.used : isPickable(card) ? undefined : cardStatuses.expired,
  }
}

export const alternatives = defineAlternatives({
  'GET /membra-web/frontapi/mypickingcard/card/list': onlyRowsLater,
})

export default services({
  'GET /membra-web/frontapi/mypickingcard/card/list': needsLogin(({ query, member }): PickingCardPage => {
    const own = pickingCardsOf(member.id).toSorted((a, b) => b.boundAt! - a.boundAt!)
    const shown = own.filter((card) => isPickable(card) === (Number(query.canUse) === 1))
    const availableCount = own.filter(isPickable).length
    return {
      cardInfoList: { list: pageOf(shown, query).rows.map(cardRow), total: shown.length },
      availableCount,
      unavailableCount: own.length - availableCount,
    }
  }),
  'POST /membra-web/frontapi/mypickingcard/card/get': needsLogin((call) => cardRow(cardBehind(call, pickingCards))),
  'POST /membra-web/frontapi/mypickingcard/bind/add': needsLogin((call) => bindCard(call, pickingCards)),

  'GET /frontier-trade-web/frontapi/card/product/get': needsLogin(({ query, member }) => {
    const card = pickingCardOf(query.cardCode, member.id)
    if (!card || !isPickable(card)) throw refuse('提货卡已使用或已过期')
    return { storeMpId: card.skuId, typeOfProduct: productTypes.plain }
  }),
})
