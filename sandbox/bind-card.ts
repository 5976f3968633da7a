import { openField } from './field-key'
import { refuse, type MemberCall } from './service'
import { countTry, isCardOver, now, triesOf, type CardCode } from './world'

const mostTries = 5

/** The card whose password was typed in. Wrong ones are counted, or members could search for strangers' cards. */
export function cardBehind<Card extends CardCode>({ body, member }: MemberCall, cards: Card[]): Card {
  const key = `card ${member.id}`
  if (triesOf(key) >= mostTries) throw refuse('密码错误次数过多，请一小时后再试')
  const password = openField(body.cardPwd).replace(/\s/g, '').toUpperCase()
  const card = cards.find((card) => card.password === password)
  if (card) return card
  countTry(key)
  throw refuse('卡密错误，请重新输入')
}

export function bindCard(call: MemberCall, cards: CardCode[]) {
  const card = cardBehind(call, cards)
  // Sent again because the answer got lost.
  if (card.holderId === call.member.id) return
  if (card.holderId) throw refuse('该卡已被绑定')
  if (isCardOver(card)) throw refuse('该卡已过期')
  Object.assign(card, { holderId: call.member.id, boundAt: now() })
}

/** What every kind of card says about itself. */
export const termsOf = (card: CardCode) => ({
  createTime: card.createdAt,
  bindTime: card.boundAt,
  expiredTime: card.endTime,
  hasBind: Number(!!card.holderId),
  expired: Number(isCardOver(card)),
})
