/*
 * Shows the gift cards and picking cards bought with an order, passwords included, and binds a
 * card of either kind by its password. Both lists pass the order code through ownOrder before they
 * look for cards.
 */
import type { CamiCard } from '@/api/cami'
import { bindCard, commonCardFields } from './bind-card'
import { needsLogin, pageResponse, defineServices } from '../service'
import {
  boughtGiftCards,
  boughtPickingCards,
  giftCards,
  productAndSkuById,
  pickingCards,
  type PrepaidCard,
} from '../world'
import { ownOrder } from './own-order'

const prepaidCardRow = (card: PrepaidCard): CamiCard => ({
  ...commonCardFields(card),
  cardCode: card.code,
  cardPwd: card.password,
})

export default defineServices({
  'GET /membra-web/frontapi/mycami/gift/list': needsLogin((call) =>
    pageResponse(boughtGiftCards(ownOrder(call, call.query.orderCode)), call.query, (card) => ({
      ...prepaidCardRow(card),
      faceValue: card.faceValue,
    })),
  ),
  'GET /membra-web/frontapi/mycami/picking/list': needsLogin((call) =>
    pageResponse(boughtPickingCards(ownOrder(call, call.query.orderCode)), call.query, (card) => {
      // Relies on the card's SKU still existing: for an unknown one, destructuring undefined would
      // throw and the whole list would fail.
      const { product, sku } = productAndSkuById(card.skuId)!
      return { ...prepaidCardRow(card), giftMpName: product.name, giftMpPictureUrl: sku!.picture }
    }),
  ),
  'POST /membra-web/frontapi/mycami/bind/add': needsLogin((call) => bindCard(call, [...giftCards, ...pickingCards])),
})
