import { productByName } from '../goods/goods'
import { day, now } from '../tools/clock'
import { table } from '../tools/table'
import { ownedByDemoMemberSince, isCardExpired, newCardNumberAndPassword, type PrepaidCard } from './prepaid-cards'

/** Card that can be exchanged for one piece of a product. */
export interface PickingCard extends PrepaidCard {
  skuId: number
  usedAt?: number
}

const makePickingCard = (goods: string, fields: Partial<PickingCard> = {}): PickingCard => ({
  ...newCardNumberAndPassword(),
  skuId: productByName(goods).skus[0].id,
  endTime: now() + 200 * day,
  ...fields,
})

export const pickingCards = table<PickingCard>('picking-cards', () => [
  makePickingCard('黄油曲奇礼盒', { code: '60010001', ...ownedByDemoMemberSince(now() - 3 * day) }),
  makePickingCard('五常稻花香大米'),
  makePickingCard('卡罗拉红玫瑰', { ...ownedByDemoMemberSince(now() - 250 * day), endTime: now() - 10 * day }),
])

export function addPickingCard(goods: string, fields: Partial<PrepaidCard> = {}) {
  const added = makePickingCard(goods, fields)
  pickingCards.push(added)
  return added
}

export const pickingCardsOf = (memberId: number) => pickingCards.filter(({ holderId }) => holderId === memberId)
export const findPickingCard = (code: unknown, memberId: number) =>
  pickingCardsOf(memberId).find((card) => card.code === String(code))

/**
 * Makes a card usable again after its order was cancelled or its goods were returned. If the card has expired in the
 * meantime, it is valid for another 30 days.
 */
export function makePickingCardUsableAgain(code: unknown, memberId: number) {
  const card = findPickingCard(code, memberId)
  if (!card) return
  card.usedAt = undefined
  if (isCardExpired(card)) card.endTime = now() + 30 * day
}

export const isPickingCardUsable = (card: PickingCard) => !card.usedAt && !isCardExpired(card)
