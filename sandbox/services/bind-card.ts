import { decryptField } from '../field-key'
import { refuse, type MemberCall, type AlternativeMaker } from '../service'
import {
  countFailedAttempt,
  giftCards,
  isCardExpired,
  now,
  pickingCards,
  failedAttemptCountOf,
  type PrepaidCard,
} from '../world'

const maxTries = 5

/**
 * Returns the card whose password the member has entered. Wrong passwords are counted, so that nobody can search for
 * strangers' cards.
 */
export function cardByPassword<Card extends PrepaidCard>({ body, member }: MemberCall, cards: Card[]): Card {
  const key = `card ${member.id}`
  if (failedAttemptCountOf(key) >= maxTries) throw refuse('密码错误次数过多，请一小时后再试')
  const password = decryptField(body.cardPwd).replace(/\s/g, '').toUpperCase()
  const hasEnteredPassword = (card: PrepaidCard) => card.password === password
  const card = cards.find(hasEnteredPassword)
  if (card) return card
  // Confusing the passwords of gift cards and picking cards isn't counted as a wrong try.
  if (pickingCards.some(hasEnteredPassword)) throw refuse('这是提货卡的密码，请到“我的提货卡”绑定')
  if (giftCards.some(hasEnteredPassword)) throw refuse('这是礼品卡的密码，请到“我的礼品卡”绑定')
  countFailedAttempt(key)
  throw refuse('卡密错误，请重新输入')
}

export function bindCard(call: MemberCall, cards: PrepaidCard[]) {
  const card = cardByPassword(call, cards)
  if (card.holderId) throw refuse('该卡已被绑定')
  if (isCardExpired(card)) throw refuse('该卡已过期')
  Object.assign(card, { holderId: call.member.id, boundAt: now() })
}

export const commonCardFields = (card: PrepaidCard) => ({
  createTime: card.createdAt,
  bindTime: card.boundAt,
  expiredTime: card.endTime,
  hasBind: Number(!!card.holderId),
  expired: Number(isCardExpired(card)),
})

/**
 * Alternative response for lists of cards: the number and value of the cards come only with the first page of usable
 * cards.
 */
export const limitCardTotalsToFirstPage: AlternativeMaker = ({ data }, { query }) => {
  if (Number(query.page) > 1 || !Number(query.canUse)) return { code: '0', data: { cardInfoList: data.cardInfoList } }
}
