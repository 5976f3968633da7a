import { encryptFields } from '@/utils/encrypt-field'
import { withDefaultsOnFirstPage } from '@/utils/with-defaults'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getRecord, requireData, postRecord } from './requests'
import type { transactionDirections } from './codes/account'
import type { cardStatuses } from './codes/card'
import type { Amount, CodeOf, Encrypted, Id, Paging } from './types'

export interface GiftCard {
  id: Id
  cardMpName?: string
  faceValue: Amount
  /** Amount that is left on the card. If missing: nothing. */
  balanceAmount?: Amount
  /** Time from which the card can be used. If missing, `bindTime` counts. */
  createTime?: number
  /** Time at which the card was bound to the member. */
  bindTime?: number
  /** Time at which the card expires. If missing: never. */
  expiredTime?: number
  /** Reason for which the card can't be used any more. If missing: it can. */
  status?: CodeOf<typeof cardStatuses>
  /** 1: the card is already bound to a member, so it can't be bound again. Needed in `getCardInfo`. */
  hasBind?: number
  /** 1: the card has expired, so it can't be bound. Needed in `getCardInfo`. */
  expired?: number
}

/**
 * A page of the member's gift cards. The counts are those of all the member's cards, and the balance is that of all
 * usable cards, whatever was requested.
 */
export interface GiftCardPage {
  cardInfoList?: { list?: GiftCard[]; total?: number }
  availableCount: number
  unavailableCount: number
  balanceAmount: Amount
}

export interface GiftCardSpending {
  orderCode: string
  type: CodeOf<typeof transactionDirections>
  /** Amount with or without a sign. The app takes the direction from `type`. */
  changeAmount: Amount
  /** Amount that was left on the card afterwards. If missing: nothing. */
  balanceAmount?: Amount
  createTime: number
  /** Platform on which the order was placed, such as "APP". */
  platform?: string
}

/** Returns the member's gift cards. `canUse` 1: cards that can pay. 0: cards that are used up or have expired. */
export const getCardList = (data: Paging & { canUse: number }) =>
  getRecord<GiftCardPage>('/membra-web/frontapi/mygiftcard/card/list', data).then(
    withDefaultsOnFirstPage(
      { availableCount: 0, unavailableCount: 0, balanceAmount: 0 },
      data.page === 1 && !!data.canUse,
    ),
  )
/** Returns what orders have taken from a card, and what refunds have put back. `no` is the number of the card. */
export const getCardOrderDetailList = (data: { id: Id }) =>
  getRecord<{ no?: string; orderDetailList?: GiftCardSpending[] }>('/membra-web/frontapi/mygiftcard/order/list', data)
/**
 * Returns the card with this password, even if it is bound or has expired. If there is no such card, the service
 * refuses or returns nothing.
 */
export const getCardInfo = (data: { cardPwd: Encrypted }) =>
  postRecord<GiftCard>('/membra-web/frontapi/mygiftcard/card/get', data)
/**
 * Binds a gift card to the member. The checkout then offers the card in `userGiftCard`. The password is sent encrypted.
 */
export const bindGiftCard = (data: { cardPwd: string }) =>
  sendOnce({
    name: 'gift card',
    resultPage: 'MyGiftCardIndex',
    content: data,
    send: async () => minRequest.post('/membra-web/frontapi/mygiftcard/bind/add', await encryptFields(data, 'cardPwd')),
    async find() {
      const { data: card } = await getCardInfo(await encryptFields(data, 'cardPwd')).then(requireData)
      const ownCards = (await getCardList({ canUse: 1, page: 1, limit: 100 })).data.cardInfoList?.list
      return ownCards?.some(({ id }) => sameId(id, card.id))
    },
  })
