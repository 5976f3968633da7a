import { goodsOf, isCard, type Product, type Sku } from '../goods/goods'
import { day, now } from '../tools/clock'
import type { CardCode } from '../member/card-codes'
import { addGiftCard, giftCards } from '../member/gift-cards'
import { addPickingCard, pickingCards } from '../member/picking-cards'
import type { Order, OrderLine } from './orders'

const kindOfLine = ({ productId }: Pick<OrderLine, 'productId'>) => goodsOf(productId)?.product.kind
export const isCardLine = (line: Pick<OrderLine, 'productId'>) => isCard({ kind: kindOfLine(line) })

/**
 * Returns the kind of the cards in a paid order. `undefined` if it contains no cards or isn't paid. An order with cards
 * contains nothing else and only one kind, so its first line is enough.
 */
export const cardKindOf = ({ paidAt, lines: [line] }: Order) =>
  paidAt && isCardLine(line) ? kindOfLine(line) : undefined

export function issueCard({ name, cardFor }: Product, { price }: Sku, own: Partial<CardCode> = {}) {
  const endTime = now() + 3 * 365 * day
  return cardFor ? addPickingCard(cardFor, { endTime, ...own }) : addGiftCard(name, price, { endTime, ...own })
}

/** Creates the cards that a paid order contains. */
export function issueCards({ code: orderCode, lines }: Order) {
  for (const { skuId, num } of lines.filter(isCardLine)) {
    const { product, sku } = goodsOf(skuId)!
    for (let index = 0; index < num; index++) issueCard(product, sku!, { orderCode })
  }
}

export const boughtGiftCards = (order: Order) => giftCards.filter(({ orderCode }) => orderCode === order.code)
export const boughtPickingCards = (order: Order) => pickingCards.filter(({ orderCode }) => orderCode === order.code)
