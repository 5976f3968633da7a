import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList } from './requests'
import type { Amount, Paging } from './types'

/**
 * A card that the member has bought with an order: a gift card, or a picking card, which is exchanged for one product.
 */
export interface CamiCard {
  cardCode: string
  /** Password in plain text, since members copy it to give the card away. */
  cardPwd: string
  /** 1 if the card is already bound to a member. */
  hasBind: number
  expired: number
  createTime: number
  /** Time at which the card expires, in ms. Missing if the card never expires. */
  expiredTime?: number
  /** Value of a gift card. */
  faceValue?: Amount
  /** Picture of the product, if this is a picking card. */
  giftMpPictureUrl?: string
  /** Name of the product, if this is a picking card. */
  giftMpName?: string
}

export const getGiftList = (data: Paging & { orderCode: string }) =>
  getList<CamiCard>('/membra-web/frontapi/mycami/gift/list', data)
export const getPickingList = (data: Paging & { orderCode: string }) =>
  getList<CamiCard>('/membra-web/frontapi/mycami/picking/list', data)
/** Binds a gift card or a picking card to the member. The password is sent encrypted. */
export const bindCard = ({ orderCode, ...data }: { cardPwd: string; orderCode: string }) =>
  sendOnce({
    name: `bought card ${data.cardPwd}`,
    send: async () => minRequest.post('/membra-web/frontapi/mycami/bind/add', await encryptFields(data, 'cardPwd')),
    async find() {
      const lists = await Promise.all(
        [getGiftList, getPickingList].map((load) => load({ orderCode, page: 1, limit: 100 })),
      )
      return lists.some((list) => list.data.some((card) => card.cardPwd === data.cardPwd && card.hasBind === 1))
    },
  })
