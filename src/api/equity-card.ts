import { guidActivityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './ask'
import type { waysToCard } from './codes/card'
import type { Coupon } from './coupon'
import type { CodeOf, Id, Paging } from './types'

export interface EquityCard {
  id: Id
  /** In the lists of the member's own cards: the `id` by which `card/get` knows the card. */
  cardId?: Id
  /** The same for all who have the card, and without a "_": an order for the card is called `no`, "_", the member's id, "_" and a suffix. */
  no: string
  name?: string
  backgroundUrl?: string
  receiveType: CodeOf<typeof waysToCard>
  /** The price in yuan, or how many yuan or points it takes. Only a free card needs none. */
  receiveValue?: number
  /** How much of that the member has reached. */
  currentValue?: number
  /** Among the cards on offer how long it lasts, in `card/get` when the member's ends: in ms. Nothing: never. */
  expirationTime?: number
  /** How long it lasts once it is taken or prolonged, in ms; nothing: for ever. */
  expirationTimeLong?: number
  /** When a held card ends; nothing: never. */
  realExpirationTime?: number
  /** 0: the member had one, and it has ended. */
  isEffective?: number
  /** 1: the member has it. */
  isReceive?: number
  /** 1: a bought card can be paid for once more, to prolong it or after its end. */
  canRenew?: number
  interests?: { name?: string; picUrl?: string; information?: string }[]
  information?: string
  coupons?: Coupon[]
}

/** The member's cards that are in force; the others stand in the next list. */
export const getCardList = (data: Paging) => getList<EquityCard>('/membra-web/frontapi/myequitycard/card/list', data)
export const getInvalidCardList = (data: Paging) =>
  getList<EquityCard>('/membra-web/frontapi/myequitycard/invalid/list', data)
export const getDetailCard = (data: { id: Id }) =>
  getRecord<EquityCard>('/membra-web/frontapi/myequitycard/card/get', {
    platformType: guidActivityPlatform,
    ...data,
  })
/**
 * Takes a card that is free or was earned. The card itself says whether it is taken. A bought one has no such call: the
 * service gives it to the member, or prolongs it, once its payment has succeeded.
 */
export const bindCardUpdate = (data: { id: Id }) =>
  sendOnce({
    name: `equityCard ${data.id}`,
    place: 'MyEquityCard',
    send: () => minRequest.post('/membra-web/frontapi/myequitycard/bind/update', data),
    find: async () => (await getDetailCard(data)).data?.isReceive === 1,
  })
