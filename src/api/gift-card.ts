import { encryptFields } from '@/utils/encrypt-field'
import { orNoneAtFirst } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getRecord, orFail, postRecord } from './ask'
import type { Encrypted, Id, Paging } from './types'

export interface GiftCard {
  id: Id
  cardMpName?: string
  faceValue: number
  /** Nothing: used up. */
  balanceAmount?: number
  createTime?: number
  bindTime?: number
  /** Nothing: never. */
  expiredTime?: number
  /** 2 used up, 3 expired. */
  status?: number
  hasBind?: number
  expired?: number
}

export interface GiftCardPage {
  cardInfoList?: { list?: GiftCard[]; total?: number }
  availableCount: number
  unavailableCount: number
  balanceAmount: number
}

export interface GiftCardSpending {
  orderCode: string
  /** 1 adds to the balance. */
  type: number
  /** Some services write it with its sign. */
  changeAmount: number
  /** What was left on the card; nothing: none. */
  balanceAmount?: number
  createTime: number
  platform?: string
}

export const getCardList = (data: Paging & { canUse: number }) =>
  getRecord<GiftCardPage>('/membra-web/frontapi/mygiftcard/card/list', data).then(
    orNoneAtFirst({ availableCount: 0, unavailableCount: 0, balanceAmount: 0 }, data.page === 1 && !!data.canUse),
  )
/** What a card was spent on. */
export const getCardOrderDetailList = (data: { id: Id }) =>
  getRecord<{ no?: string; orderDetailList?: GiftCardSpending[] }>('/membra-web/frontapi/mygiftcard/order/list', data)
/** The card that a password belongs to, before it is bound. */
export const getCardInfo = (data: { cardPwd: Encrypted }) =>
  postRecord<GiftCard>('/membra-web/frontapi/mygiftcard/card/get', data)
/** The password is sent encrypted. */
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
