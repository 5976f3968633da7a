/*
 * Lists a member's picking cards, looks one up by its password, binds it, and names the product
 * that a usable card can be exchanged for. The cards live in the sandbox world, and whether one is
 * usable is decided there, so the list, the counts and the exchange agree.
 */
import { cardStatuses } from '@/api/codes/card'
import type { PickingCard, PickingCardPage } from '@/api/picking-card'
import { productTypes } from '@/api/codes/product'
import { bindCard, cardByPassword, limitCardTotalsToFirstPage, commonCardFields } from './bind-card'
import { needsLogin, defineAlternatives, paginate, refuse, defineServices } from '../service'
import {
  productAndSkuById,
  isPickingCardUsable,
  findPickingCard,
  pickingCards,
  pickingCardsOf,
  type PickingCard as Card,
} from '../world'

/**
 * A used card counts as used even if it has also expired. A usable card gets no status.
 */
function pickingCardRow(card: Card): PickingCard {
  const { product, sku } = productAndSkuById(card.skuId)!
  return {
    ...commonCardFields(card),
    cardCode: card.code,
    cardMpName: product.name,
    giftMpPictureUrl: sku!.picture,
    status: card.usedAt ? cardStatuses.used : isPickingCardUsable(card) ? undefined : cardStatuses.expired,
  }
}

export const alternatives = defineAlternatives({
  'GET /membra-web/frontapi/mypickingcard/card/list': limitCardTotalsToFirstPage,
})

export default defineServices({
  'GET /membra-web/frontapi/mypickingcard/card/list': needsLogin(({ query, member }): PickingCardPage => {
    // Sorts a copy, with the most recently bound card first.
    const own = pickingCardsOf(member.id).toSorted((a, b) => b.boundAt! - a.boundAt!)
    // Any `canUse` other than 1, even a missing one, selects the unusable cards.
    const shown = own.filter((card) => isPickingCardUsable(card) === (Number(query.canUse) === 1))
    // Counts all the member's cards, not just the shown ones: with 2 usable cards out of 5, both
    // lists report 2 and 3.
    const availableCount = own.filter(isPickingCardUsable).length
    return {
      cardInfoList: { list: paginate(shown, query).rows.map(pickingCardRow), total: shown.length },
      availableCount,
      unavailableCount: own.length - availableCount,
    }
  }),
  'POST /membra-web/frontapi/mypickingcard/card/get': needsLogin((call) =>
    pickingCardRow(cardByPassword(call, pickingCards)),
  ),
  'POST /membra-web/frontapi/mypickingcard/bind/add': needsLogin((call) => bindCard(call, pickingCards)),

  'GET /frontier-trade-web/frontapi/card/product/get': needsLogin(({ query, member }) => {
    const card = findPickingCard(query.cardCode, member.id)
    // Used, expired and unknown cards get the same answer.
    if (!card || !isPickingCardUsable(card)) throw refuse('提货卡已使用或已过期')
    return { storeMpId: card.skuId, typeOfProduct: productTypes.plain }
  }),
})
