/*
 * Turns the card lines of an order into gift cards or picking cards and finds them again later.
 * Each card issued for an order carries its code, which is the only link between the two.
 */
import { productAndSkuById, isPrepaidCard, type Product, type Sku } from '../goods/goods'
import { day, now } from '../tools/clock'
import type { PrepaidCard } from '../member/prepaid-cards'
import { addGiftCard, giftCards } from '../member/gift-cards'
import { addPickingCard, pickingCards } from '../member/picking-cards'
import type { Order, OrderLine } from './orders'

const productKindOf = ({ productId }: Pick<OrderLine, 'productId'>) => productAndSkuById(productId)?.product.kind
export const isCardLine = (line: Pick<OrderLine, 'productId'>) => isPrepaidCard({ kind: productKindOf(line) })

/**
 * Returns the kind of the cards in a paid order, if it contains cards. Such an order contains only cards of one kind,
 * so its first line is enough.
 */
export const boughtCardKindOf = ({ paidAt, lines: [line] }: Order) =>
  paidAt && isCardLine(line) ? productKindOf(line) : undefined

/**
 * A product with `cardFor` gives a picking card, any other a gift card made from its name and the
 * SKU's price. `fields` come last, so a caller can replace the end time.
 */
export function issueCard({ name, cardFor }: Product, { price }: Sku, fields: Partial<PrepaidCard> = {}) {
  const endTime = now() + 3 * 365 * day
  return cardFor ? addPickingCard(cardFor, { endTime, ...fields }) : addGiftCard(name, price, { endTime, ...fields })
}

/**
 * Issues one card per piece, so a line with `num` 3 gives three. Each call issues them anew: call
 * it once per order.
 */
export function issueCards({ code: orderCode, lines }: Order) {
  for (const { skuId, num } of lines.filter(isCardLine)) {
    const { product, sku } = productAndSkuById(skuId)!
    for (let index = 0; index < num; index++) issueCard(product, sku!, { orderCode })
  }
}

export const boughtGiftCards = (order: Order) => giftCards.filter(({ orderCode }) => orderCode === order.code)
export const boughtPickingCards = (order: Order) => pickingCards.filter(({ orderCode }) => orderCode === order.code)
