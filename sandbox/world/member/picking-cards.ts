import { goodsNamed } from '../goods/goods'
import { day, now } from '../tools/clock'
import { table } from '../tools/table'
import { ownedByDemoMemberSince, isCardOver, newCardCode, type CardCode } from './card-codes'

/** Card that can be exchanged for one piece of a product. */
export interface PickingCard extends CardCode {
  skuId: number
  usedAt?: number
}

const card = (goods: string, own: Partial<PickingCard> = {}): PickingCard => ({
  ...newCardCode(),
  skuId: goodsNamed(goods).skus[0].id,
  endTime: now() + 200 * day,
  ...own,
})

export const pickingCards = table<PickingCard>('picking-cards', () => [
  card('黄油曲奇礼盒', { code: '60010001', ...ownedByDemoMemberSince(now() - 3 * day) }),
  card('五常稻花香大米'),
  card('卡罗拉红玫瑰', { ...ownedByDemoMemberSince(now() - 250 * day), endTime: now() - 10 * day }),
])

export function addPickingCard(goods: string, own: Partial<CardCode> = {}) {
  const added = card(goods, own)
  pickingCards.push(added)
  return added
}

export const pickingCardsOf = (memberId: number) => pickingCards.filter(({ holderId }) => holderId === memberId)
export const pickingCardOf = (code: unknown, memberId: number) =>
  pickingCardsOf(memberId).find((card) => card.code === String(code))

/**
 * Makes a card usable again after its order was cancelled or its goods were returned. If the card has expired in the
 * meantime, it is valid for another 30 days.
 */
export function freePickingCard(code: unknown, memberId: number) {
  const card = pickingCardOf(code, memberId)
  if (!card) return
  card.usedAt = undefined
  if (isCardOver(card)) card.endTime = now() + 30 * day
}

export const isPickable = (card: PickingCard) => !card.usedAt && !isCardOver(card)
