import type { CamiCard } from '@/api/cami'
import { bindCard, termsOf } from './bind-card'
import { needsLogin, paged, services } from '../service'
import { boughtGiftCards, boughtPickingCards, giftCards, goodsOf, pickingCards, type CardCode } from '../world'
import { ownOrder } from './own-order'

const cardRow = (card: CardCode): CamiCard => ({ ...termsOf(card), cardCode: card.code, cardPwd: card.password })

export default services({
  'GET /membra-web/frontapi/mycami/gift/list': needsLogin((call) =>
    paged(boughtGiftCards(ownOrder(call, call.query.orderCode)), call.query, (card) => ({
      ...cardRow(card),
      faceValue: card.faceValue,
    })),
  ),
  'GET /membra-web/frontapi/mycami/picking/list': needsLogin((call) =>
    paged(boughtPickingCards(ownOrder(call, call.query.orderCode)), call.query, (card) => {
      const { product, sku } = goodsOf(card.skuId)!
      return { ...cardRow(card), giftMpName: product.name, giftMpPictureUrl: sku!.picture }
    }),
  ),
  'POST /membra-web/frontapi/mycami/bind/add': needsLogin((call) => bindCard(call, [...giftCards, ...pickingCards])),
})
