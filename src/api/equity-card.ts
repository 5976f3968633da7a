import { guidActivityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './ask'
import type { Coupon } from './coupon'
import type { Id, Paging } from './types'

export interface EquityCard {
  id: Id
  /** A held card's: the card that it was issued from. */
  cardId?: Id
  no?: string
  name?: string
  backgroundUrl?: string
  /** 1 free, 2 bought, 3 earned by spending, 4 earned by points. */
  receiveType: number
  /** Yuan or points that it takes. */
  receiveValue?: number
  currentValue?: number
  /** In ms: a moment, or with fewer than 13 digits a length of time. */
  expirationTime?: number
  expirationTimeLong?: number
  /** When a held card ends; nothing: never. */
  realExpirationTime?: number
  isEffective?: number
  isReceive?: number
  canRenew?: number
  interests?: { name?: string; picUrl?: string; information?: string }[]
  information?: string
  coupons?: Coupon[]
}

export const getCardList = (data: Paging) => getList<EquityCard>('/membra-web/frontapi/myequitycard/card/list', data)
export const getInvalidCardList = (data: Paging) =>
  getList<EquityCard>('/membra-web/frontapi/myequitycard/invalid/list', data)
export const getDetailCard = (data: { id: Id }) =>
  getRecord<EquityCard>('/membra-web/frontapi/myequitycard/card/get', {
    platformType: guidActivityPlatform,
    ...data,
  })
/** Takes a card that is free or was earned. The card itself says whether it is taken. */
export const bindCardUpdate = (data: { id: Id }) =>
  sendOnce({
    name: `equityCard ${data.id}`,
    place: 'MyEquityCard',
    send: () => minRequest.post('/membra-web/frontapi/myequitycard/bind/update', data),
    find: async () => (await getDetailCard(data)).data?.isReceive === 1,
  })
