/*
 * Builds four tables about cards: two hand out prepaid and equity cards, two list what has been
 * issued. Giving runs through `makeGiveActions`, which turns a callback that takes a member id
 * into one button per chosen member. The expiry buttons set `endTime` on the shared record, and
 * the next call of `rows` filters with the new value.
 */
import { html } from 'hono/html'
import {
  equityCardGrants,
  equityCardById,
  equityCards as allEquityCards,
  giftCards,
  productAndSkuById,
  isPrepaidCard,
  isCardExpired,
  isGrantValid,
  issueCard,
  memberName,
  now,
  pickingCards,
  products,
  grantEquityCard,
  timeText,
} from '../world'
import { makeGiveActions } from './give-actions'
import type { Section } from './section'

export const prepaidCardProductsSection: Section = {
  title: '发放礼品卡和提货卡',
  // One row per SKU, as `issueCard` needs the SKU and not just its product. A SKU without values
  // shows its price: a price of 100 gives ¥100.
  rows: () =>
    products.filter(isPrepaidCard).flatMap((product) =>
      product.skus.map((sku) => ({
        id: sku.id,
        cells: { 卡: product.name, 面值: sku.values.join('') || `¥${sku.price}` },
        actions: makeGiveActions((holderId) => issueCard(product, sku, { holderId, boundAt: now() })),
      })),
    ),
}

export const issuedCardsSection: Section = {
  title: '已发放的卡',
  // Gift and picking cards are wrapped in the same shape, so that they can be filtered and sorted
  // together, latest `createdAt` first.
  rows: () =>
    [
      ...giftCards.map((card) => ({ card, name: `${card.name} ¥${card.balance}` })),
      ...pickingCards.map((card) => ({ card, name: `${productAndSkuById(card.skuId)!.product.name}提货卡` })),
    ]
      .filter(({ card }) => !isCardExpired(card))
      .toSorted((a, b) => b.card.createdAt - a.card.createdAt)
      .map(({ card, name }) => ({
        id: card.code,
        cells: {
          卡: name,
          卡号: card.code,
          // Shows the card's owner, or its password as long as nobody owns it. The password of a sold card is hidden,
          // since only its buyer may know it.
          会员或卡密: card.holderId
            ? memberName(card.holderId)
            : card.orderCode
              ? html`<span class="quiet">已售出，未绑定</span>`
              : html`<b>${card.password}</b>`,
          有效期至: card.endTime ? timeText(card.endTime) : '永久',
        },
        actions: { 过期: () => (card.endTime = now()) },
      })),
}

export const equityCardsSection: Section = {
  title: '发放权益卡',
  rows: () =>
    allEquityCards.map((card) => ({
      id: card.id,
      cells: { 权益卡: card.name },
      actions: makeGiveActions((memberId) => grantEquityCard(memberId, card)),
    })),
}

export const memberEquityCardsSection: Section = {
  title: '会员的权益卡',
  // A grant with no `endTime` is shown as permanent until the button sets one.
  rows: () =>
    equityCardGrants
      .filter(isGrantValid)
      .toReversed()
      .map((grant) => ({
        id: grant.id,
        cells: {
          会员: memberName(grant.memberId),
          权益卡: equityCardById(grant.cardId)!.name,
          有效期至: grant.endTime ? timeText(grant.endTime) : '永久',
        },
        actions: { 过期: () => (grant.endTime = now()) },
      })),
}
