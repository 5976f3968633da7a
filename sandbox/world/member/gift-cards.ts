import { day, now, timeText } from '../tools/clock'
import { roundYuan } from '../tools/money'
import { nextId, table } from '../tools/table'
import { ownedByDemoMemberSince, isCardExpired, newCardNumberAndPassword, type PrepaidCard } from './prepaid-cards'

export interface GiftCard extends PrepaidCard {
  id: number
  name: string
  faceValue: number
  balance: number
  /** Changes of the balance in yuan. Payments are negative, refunds positive. */
  movements: { orderCode: string; change: number; balance: number; time: number }[]
}

const makeGiftCard = (id: number, name: string, faceValue: number, fields: Partial<GiftCard> = {}): GiftCard => ({
  ...newCardNumberAndPassword(),
  id,
  name,
  faceValue,
  balance: faceValue,
  movements: [],
  ...fields,
})

/** Returns a demo payment with a gift card. The order that was paid doesn't exist, as if the member had deleted it. */
const demoPayment = (time: number) => ({
  orderCode: `${timeText(time).slice(2).replace(/\D/g, '')}000`,
  change: -36.6,
  balance: 63.4,
  time,
})

export const giftCards = table<GiftCard>('gift-cards', () => [
  makeGiftCard(1, 'Lumeno礼品卡', 100, {
    ...ownedByDemoMemberSince(now() - 20 * day),
    balance: 63.4,
    movements: [demoPayment(now() - 12 * day)],
  }),
  makeGiftCard(2, '中秋礼品卡', 50, { ...ownedByDemoMemberSince(now() - 5 * day), endTime: now() + 300 * day }),
  makeGiftCard(3, '生日礼品卡', 200),
  makeGiftCard(4, '新年礼品卡', 30, { ...ownedByDemoMemberSince(now() - 400 * day), endTime: now() - 35 * day }),
])

export function addGiftCard(name: string, faceValue: number, fields: Partial<PrepaidCard> = {}) {
  const added = makeGiftCard(nextId(giftCards), name, faceValue, fields)
  giftCards.push(added)
  return added
}

/**
 * Changes the balance of a card by `change` yuan: negative for a payment, positive for a refund. Use this function for
 * every change, since it also saves the movement.
 */
export function changeGiftCardBalance(id: number, orderCode: string, change: number, time = now()) {
  const card = giftCards.find((card) => card.id === id)
  if (!card || !change) return
  card.balance = roundYuan(card.balance + change)
  card.movements.push({ orderCode, change, balance: card.balance, time })
}

export const giftCardsOf = (memberId: number) => giftCards.filter(({ holderId }) => holderId === memberId)
export const isGiftCardSpendable = (card: GiftCard) => card.balance > 0 && !isCardExpired(card)
