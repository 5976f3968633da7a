import { encryptFields } from '@/utils/encrypt-field'
import { withDefaultsOnFirstPage } from '@/utils/with-defaults'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getRecord, requireData, postRecord } from './requests'
import type { cardStatuses } from './codes/card'
import type { CodeOf, Encrypted, Paging } from './types'

/** A card that can be exchanged for one product. */
export interface PickingCard {
  /** Code of the card. With this code, the checkout gets the product from `card/product/get`. */
  cardCode: string
  cardMpName?: string
  giftMpPictureUrl?: string
  /** Start of the card's validity. If missing, `bindTime` is used. */
  createTime?: number
  bindTime?: number
  /** End of the card's validity. Missing if the card never expires. */
  expiredTime?: number
  /** Reason why the card can't be exchanged any more. Missing for a valid card. */
  status?: CodeOf<typeof cardStatuses>
  /** 1 if the card already belongs to a member. Needed only in the response of `getCardInfo`. */
  hasBind?: number
  expired?: number
}

/** A page of the member's cards. The two counts are for all cards of the member, not only for this page. */
export interface PickingCardPage {
  cardInfoList?: { list?: PickingCard[]; total?: number }
  availableCount: number
  unavailableCount: number
}

/**
 * Returns the member's cards. A `canUse` of 1 finds cards that can be exchanged, 0 finds cards that are used or
 * expired.
 */
export const getCardList = (data: Paging & { canUse: number }) =>
  getRecord<PickingCardPage>('/membra-web/frontapi/mypickingcard/card/list', data).then(
    withDefaultsOnFirstPage({ availableCount: 0, unavailableCount: 0 }, data.page === 1 && !!data.canUse),
  )
/** Returns the card with this password, even if it already belongs to a member. */
export const getCardInfo = (data: { cardPwd: Encrypted }) =>
  postRecord<PickingCard>('/membra-web/frontapi/mypickingcard/card/get', data)
/** Adds a card to the member's account. The password is sent encrypted. */
export const bindPickingCard = (data: { cardPwd: string }) =>
  sendOnce({
    name: `picking card ${data.cardPwd}`,
    resultPage: 'MyPickingCardIndex',
    send: async () =>
      minRequest.post('/membra-web/frontapi/mypickingcard/bind/add', await encryptFields(data, 'cardPwd')),
    async find() {
      const { data: card } = await getCardInfo(await encryptFields(data, 'cardPwd')).then(requireData)
      const ownCards = (await getCardList({ canUse: 1, page: 1, limit: 100 })).data.cardInfoList?.list
      return ownCards?.some(({ cardCode }) => sameId(cardCode, card.cardCode))
    },
  })
