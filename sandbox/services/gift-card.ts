import type { GiftCard, GiftCardPage } from '@/api/gift-card'
import { openField } from '../field-key'
import { needsLogin, pageOf, refuse, services, type Call } from '../service'
import { giftCards, giftCardsOf, isSpendable, now, toCents, type GiftCard as Card } from '../world'

const isExpired = ({ endTime = Infinity }: Card) => endTime <= now()

const cardRow = (card: Card): GiftCard => ({
  id: card.id,
  cardMpName: card.name,
  faceValue: card.faceValue,
  balanceAmount: card.balance,
  bindTime: card.boundAt,
  expiredTime: card.endTime,
  status: card.balance > 0 ? (isExpired(card) ? 3 : undefined) : 2,
  hasBind: Number(!!card.memberId),
  expired: Number(isExpired(card)),
})

function cardBehind({ body }: Call): Card {
  const password = openField(body.cardPwd).trim()
  const card = giftCards.find((card) => card.password === password)
  if (!card) throw refuse('卡密错误，请重新输入')
  return card
}

export default services({
  'GET /membra-web/frontapi/mygiftcard/card/list': needsLogin(({ query, member }): GiftCardPage => {
    const own = giftCardsOf(member.id)
    const usable = own.filter(isSpendable)
    const shown = own.filter((card) => isSpendable(card) === (Number(query.canUse) === 1))
    return {
      cardInfoList: { list: pageOf(shown, query).rows.map(cardRow), total: shown.length },
      availableCount: usable.length,
      unavailableCount: own.length - usable.length,
      balanceAmount: toCents(usable.reduce((sum, { balance }) => sum + balance, 0)),
    }
  }),
  'POST /membra-web/frontapi/mygiftcard/card/get': needsLogin((call) => cardRow(cardBehind(call))),
  'POST /membra-web/frontapi/mygiftcard/bind/add': needsLogin((call) => {
    const card = cardBehind(call)
    if (card.memberId) throw refuse('该礼品卡已被绑定')
    if (isExpired(card)) throw refuse('该礼品卡已过期')
    Object.assign(card, { memberId: call.member.id, boundAt: now() })
  }),
})
