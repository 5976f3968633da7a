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
  /** Amount that is left on the card. Missing means 0. */
  balanceAmount?: Amount
  /** Time from which the card can be used. If missing, `bindTime` counts. */
  createTime?: number
  /** Time at which the card was bound to the member. */
  bindTime?: number
  /** Time at which the card expires. Missing if the card never expires. */
  expiredTime?: number
  /** Reason why the card can't be used any more. Missing if the card can be used. */
  status?: CodeOf<typeof cardStatuses>
  /**
   * 1 if the card is already bound to a member, so that it can't be bound again. The response of `getCardInfo` needs
   * this field.
   */
  hasBind?: number
  /** 1 if the card has expired, so that it can't be bound. The response of `getCardInfo` needs this field. */
  expired?: number
}

/**
 * A page of the member's gift cards. The counts are those of all cards, not only of this page. The balance is that of
 * all usable cards.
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
  /** Amount that was left on the card afterwards. Missing means 0. */
  balanceAmount?: Amount
  createTime: number
  /** Platform on which the order was placed, such as "APP". */
  platform?: string
}

/**
 * Returns the member's gift cards. A `canUse` of 1 finds cards that can pay, 0 finds cards that are used up or have
 * expired.
 */
export const getCardList = (data: Paging & { canUse: number }) =>
  getRecord<GiftCardPage>('/membra-web/frontapi/mygiftcard/card/list', data).then(
    withDefaultsOnFirstPage(
      { availableCount: 0, unavailableCount: 0, balanceAmount: 0 },
      data.page === 1 && !!data.canUse,
    ),
  )
/**
 * Returns the orders that were paid with a card, and the refunds that were put back on it. `no` is the number of the
 * card.
 */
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
    name: `gift card ${data.cardPwd}`,
    resultPage: 'MyGiftCardIndex',
    send: async () => minRequest.post('/membra-web/frontapi/mygiftcard/bind/add', await encryptFields(data, 'cardPwd')),
    async find() {
      const { data: card } = await getCardInfo(await encryptFields(data, 'cardPwd')).then(requireData)
      const ownCards = (await getCardList({ canUse: 1, page: 1, limit: 100 })).data.cardInfoList?.list
      return ownCards?.some(({ id }) => sameId(id, card.id))
    },
  })
