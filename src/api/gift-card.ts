import { encryptFields } from '@/utils/encrypt-field'
import { orNoneAtFirst } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getRecord, orFail, postRecord } from './ask'
import type { changeTypes } from './codes/account'
import type { cardStatuses } from './codes/card'
import type { Amount, CodeOf, Encrypted, Id, Paging } from './types'

export interface GiftCard {
  id: Id
  cardMpName?: string
  faceValue: Amount
  /** What is left on it. Nothing: used up. */
  balanceAmount?: Amount
  /** From when it is good; where it is missing, from `bindTime`. */
  createTime?: number
  bindTime?: number
  /** Nothing: never. */
  expiredTime?: number
  /** Of a card that can't pay any more. */
  status?: CodeOf<typeof cardStatuses>
  /** Asked for by its password. 1: it can't be bound, since it is somebody's already, or has expired. */
  hasBind?: number
  expired?: number
}

/** Whatever was asked for, the counts are those of all the member's cards, and the balance is what can pay. */
export interface GiftCardPage {
  cardInfoList?: { list?: GiftCard[]; total?: number }
  availableCount: number
  unavailableCount: number
  balanceAmount: Amount
}

export interface GiftCardSpending {
  orderCode: string
  type: CodeOf<typeof changeTypes>
  /** With its sign or without. */
  changeAmount: Amount
  /** What was left on the card; nothing: none. */
  balanceAmount?: Amount
  createTime: number
  /** "APP" */
  platform?: string
}

/** `canUse` 1: the cards that can pay; 0: those that are used up or have expired. */
export const getCardList = (data: Paging & { canUse: number }) =>
  getRecord<GiftCardPage>('/membra-web/frontapi/mygiftcard/card/list', data).then(
    orNoneAtFirst({ availableCount: 0, unavailableCount: 0, balanceAmount: 0 }, data.page === 1 && !!data.canUse),
  )
/** What orders took from a card, and what returns brought back. `no` is the card's number. */
export const getCardOrderDetailList = (data: { id: Id }) =>
  getRecord<{ no?: string; orderDetailList?: GiftCardSpending[] }>('/membra-web/frontapi/mygiftcard/order/list', data)
/** The card that a password belongs to, be it bound already or expired. Refused if there is none. */
export const getCardInfo = (data: { cardPwd: Encrypted }) =>
  postRecord<GiftCard>('/membra-web/frontapi/mygiftcard/card/get', data)
/** Makes the card the member's: from then on the checkout offers it, as `userGiftCard`. The password is sent encrypted. */
export const bindGiftCard = (data: { cardPwd: string }) =>
  sendOnce({
    name: 'gift card',
    place: 'MyGiftCardIndex',
    content: data,
    send: async () => minRequest.post('/membra-web/frontapi/mygiftcard/bind/add', await encryptFields(data, 'cardPwd')),
    async find() {
      const { data: card } = await getCardInfo(await encryptFields(data, 'cardPwd')).then(orFail)
      const own = (await getCardList({ canUse: 1, page: 1, limit: 100 })).data.cardInfoList?.list
      return own?.some(({ id }) => sameId(id, card.id))
    },
  })
