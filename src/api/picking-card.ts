import { encryptFields } from '@/utils/encrypt-field'
import { orNoneAtFirst } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getRecord, orFail, postRecord } from './ask'
import type { cardStatuses } from './codes/card'
import type { CodeOf, Encrypted, Paging } from './types'

/** A card that stands for one product. */
export interface PickingCard {
  /** By it the checkout asks for the product: `card/product/get`. */
  cardCode: string
  cardMpName?: string
  giftMpPictureUrl?: string
  /** From when it is good; where it is missing, from `bindTime`. */
  createTime?: number
  bindTime?: number
  /** Nothing: never. */
  expiredTime?: number
  /** Of a card that can't be redeemed any more. */
  status?: CodeOf<typeof cardStatuses>
  /** Asked for by its password: 1 if it is somebody's already. */
  hasBind?: number
  expired?: number
}

/** The counts are those of all the member's cards. */
export interface PickingCardPage {
  cardInfoList?: { list?: PickingCard[]; total?: number }
  availableCount: number
  unavailableCount: number
}

/** `canUse` 1: the cards that can be redeemed; 0: those that were, or have expired. */
export const getCardList = (data: Paging & { canUse: number }) =>
  getRecord<PickingCardPage>('/membra-web/frontapi/mypickingcard/card/list', data).then(
    orNoneAtFirst({ availableCount: 0, unavailableCount: 0 }, data.page === 1 && !!data.canUse),
  )
/** The card that a password belongs to, be it bound already. */
export const getCardInfo = (data: { cardPwd: Encrypted }) =>
  postRecord<PickingCard>('/membra-web/frontapi/mypickingcard/card/get', data)
/** Makes the card the member's. The password is sent encrypted. */
export const bindPickingCard = (data: { cardPwd: string }) =>
  sendOnce({
    name: 'picking card',
    place: 'MyPickingCardIndex',
    content: data,
    send: async () =>
      minRequest.post('/membra-web/frontapi/mypickingcard/bind/add', await encryptFields(data, 'cardPwd')),
    async find() {
      const { data: card } = await getCardInfo(await encryptFields(data, 'cardPwd')).then(orFail)
      const own = (await getCardList({ canUse: 1, page: 1, limit: 100 })).data.cardInfoList?.list
      return own?.some(({ cardCode }) => sameId(cardCode, card.cardCode))
    },
  })
