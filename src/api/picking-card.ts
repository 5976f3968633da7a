import { encryptFields } from '@/utils/encrypt-field'
import { orNoneAtFirst } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getRecord, orFail, postRecord } from './ask'
import type { Encrypted, Paging } from './types'

/** A card that stands for one product. */
export interface PickingCard {
  cardCode: string
  cardMpName?: string
  giftMpPictureUrl?: string
  createTime?: number
  bindTime?: number
  /** Nothing: never. */
  expiredTime?: number
  /** 2 used, 3 expired. */
  status?: number
  hasBind?: number
  expired?: number
}

export interface PickingCardPage {
  cardInfoList?: { list?: PickingCard[]; total?: number }
  availableCount: number
  unavailableCount: number
}

export const getCardList = (data: Paging & { canUse: number }) =>
  getRecord<PickingCardPage>('/membra-web/frontapi/mypickingcard/card/list', data).then(
    orNoneAtFirst({ availableCount: 0, unavailableCount: 0 }, data.page === 1 && !!data.canUse),
  )
/** The card that a password belongs to, before it is bound. */
export const getCardInfo = (data: { cardPwd: Encrypted }) =>
  postRecord<PickingCard>('/membra-web/frontapi/mypickingcard/card/get', data)
/** The password is sent encrypted. */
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
