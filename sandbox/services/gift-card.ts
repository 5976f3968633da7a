/*
 * Lists a member's bound gift cards and the movements on one of them, and passes the lookup and
 * binding of cards by password to the helpers shared with other cards. Both lists start from the
 * member's own cards, so a card becomes visible here through binding. The alternatives rewrite
 * finished responses in place, to imitate other forms of the same data.
 */
import { cardStatuses } from '@/api/codes/card'
import { transactionDirections } from '@/api/codes/account'
import type { GiftCard, GiftCardPage } from '@/api/gift-card'
import { bindCard, cardByPassword, limitCardTotalsToFirstPage, commonCardFields } from './bind-card'
import { needsLogin, defineAlternatives, paginate, refuse, defineServices } from '../service'
import { giftCards, giftCardsOf, isCardExpired, isGiftCardSpendable, totalYuan, type GiftCard as Card } from '../world'

/**
 * The balance is tested first, so an empty card counts as used even if its time has also run out.
 * A card with money left is either expired or has no status at all. A balance of 0 is left out of
 * the row.
 */
const giftCardRow = (card: Card): GiftCard => ({
  ...commonCardFields(card),
  id: card.id,
  cardMpName: card.name,
  faceValue: card.faceValue,
  balanceAmount: card.balance || undefined,
  status: card.balance > 0 ? (isCardExpired(card) ? cardStatuses.expired : undefined) : cardStatuses.used,
})

export const alternatives = defineAlternatives({
  'GET /membra-web/frontapi/mygiftcard/card/list': limitCardTotalsToFirstPage,
  // A real service may send spent amounts as negative numbers, and leave out a balance of 0.
  'GET /membra-web/frontapi/mygiftcard/order/list': ({ data }) => {
    for (const record of data.orderDetailList) {
      // A payment of 100 is thus sent as -100, while money that comes back stays positive.
      if (record.type !== transactionDirections.gain) record.changeAmount *= -1
      if (!record.balanceAmount) delete record.balanceAmount
    }
  },
})

export default defineServices({
  'GET /membra-web/frontapi/mygiftcard/card/list': needsLogin(({ query, member }): GiftCardPage => {
    // Most recently bound first. Cards in a member's list have been bound, so `boundAt` is
    // expected to be set.
    const own = giftCardsOf(member.id).toSorted((a, b) => b.boundAt! - a.boundAt!)
    const usable = own.filter(isGiftCardSpendable)
    // Anything but `canUse=1` selects the cards that can't be spent. Only this list follows the
    // filter: both counts and the balance below cover the same cards whichever list is requested,
    // and `total` counts all matches, not just the page.
    const shown = own.filter((card) => isGiftCardSpendable(card) === (Number(query.canUse) === 1))
    return {
      cardInfoList: { list: paginate(shown, query).rows.map(giftCardRow), total: shown.length },
      availableCount: usable.length,
      unavailableCount: own.length - usable.length,
      balanceAmount: totalYuan(usable.map(({ balance }) => balance)),
    }
  }),
  'GET /membra-web/frontapi/mygiftcard/order/list': needsLogin(({ query, member }) => {
    // Searching only the member's own cards means that someone else's card id gets the same
    // refusal as an unknown one.
    const card = giftCardsOf(member.id).find(({ id }) => id === Number(query.id))
    if (!card) throw refuse('礼品卡不存在')
    // Movements are stored with a signed change and in the opposite order. A change of -30 becomes
    // type `loss` with the amount 30.
    const orderDetailList = card.movements.toReversed().map(({ orderCode, change, balance, time }) => ({
      orderCode,
      type: change > 0 ? transactionDirections.gain : transactionDirections.loss,
      changeAmount: Math.abs(change),
      balanceAmount: balance,
      createTime: time,
      platform: 'APP',
    }))
    return { no: card.code, orderDetailList }
  }),
  'POST /membra-web/frontapi/mygiftcard/card/get': needsLogin((call) => giftCardRow(cardByPassword(call, giftCards))),
  'POST /membra-web/frontapi/mygiftcard/bind/add': needsLogin((call) => bindCard(call, giftCards)),
})
