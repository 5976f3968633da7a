import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList } from './ask'
import type { Amount, Paging } from './types'

/** A card that came with an order: a gift card, or one for a product. */
export interface CamiCard {
  cardCode: string
  /** In plain: members copy it, to hand the card on. */
  cardPwd: string
  /** 1: it is somebody's already. */
  hasBind: number
  expired: number
  createTime: number
  /** Nothing: never. */
  expiredTime?: number
  /** A gift card's. */
  faceValue?: Amount
  /** The product's. */
  giftMpPictureUrl?: string
  giftMpName?: string
}

export const getGiftList = (data: Paging & { orderCode: string }) =>
  getList<CamiCard>('/membra-web/frontapi/mycami/gift/list', data)
export const getPickingList = (data: Paging & { orderCode: string }) =>
  getList<CamiCard>('/membra-web/frontapi/mycami/picking/list', data)
/** Makes a card of either kind the member's. The password is sent encrypted. */
export const bindCard = ({ orderCode, ...data }: { cardPwd: string; orderCode: string }) =>
  sendOnce({
    name: 'bought card',
    content: data,
    send: async () => minRequest.post('/membra-web/frontapi/mycami/bind/add', await encryptFields(data, 'cardPwd')),
    async find() {
      const lists = await Promise.all(
        [getGiftList, getPickingList].map((ask) => ask({ orderCode, page: 1, limit: 100 })),
      )
      return lists.some((list) => list.data.some((card) => card.cardPwd === data.cardPwd && card.hasBind === 1))
    },
  })
