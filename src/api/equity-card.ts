import { guidActivityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './requests'
import type { equityCardReceiveTypes } from './codes/card'
import type { Coupon } from './coupon'
import type { CodeOf, Id, Paging } from './types'

/** A card that gives members benefits, such as coupons. */
export interface EquityCard {
  id: Id
  /**
   * Id with which `card/get` finds the card. Sent only in the lists of the member's own cards, since `id` is another
   * number there.
   */
  cardId?: Id
  /**
   * Number of the card, the same for all members. An order for the card has the code `no`, "_", the member's id, "_"
   * and a suffix, so `no` must not contain a "_".
   */
  no: string
  name?: string
  backgroundUrl?: string
  receiveType: CodeOf<typeof equityCardReceiveTypes>
  /**
   * Price of a bought card in yuan, or the spent yuan or the points that an earned card requires. Missing only for free
   * cards.
   */
  receiveValue?: number
  /** Amount in yuan, or number of points, that the member has reached so far. May be more than `receiveValue`. */
  currentValue?: number
  /**
   * In `card/get`, the time at which the member's card ends, in ms. Missing if the member doesn't have the card, or if
   * the card never ends. In lists of cards on offer, the length of the validity, in ms.
   */
  expirationTime?: number
  /** Length of the card's validity after it was received or renewed, in ms. Missing means unlimited. */
  expirationTimeLong?: number
  /** Time at which the member's card ends, in ms. Missing if the card never ends. */
  realExpirationTime?: number
  /** 0 if the member had the card, but it has expired. */
  isEffective?: number
  /** 1 if the member has received the card, even if it has expired since. */
  isReceive?: number
  /** 1 if the member can pay for a bought card again, to extend it or after it has expired. */
  canRenew?: number
  interests?: { name?: string; picUrl?: string; information?: string }[]
  information?: string
  coupons?: Coupon[]
}

/** Returns the member's valid cards. Expired ones are in `getInvalidCardList`. */
export const getCardList = (data: Paging) => getList<EquityCard>('/membra-web/frontapi/myequitycard/card/list', data)
export const getInvalidCardList = (data: Paging) =>
  getList<EquityCard>('/membra-web/frontapi/myequitycard/invalid/list', data)
export const getDetailCard = (data: { id: Id }) =>
  getRecord<EquityCard>('/membra-web/frontapi/myequitycard/card/get', {
    platformType: guidActivityPlatform,
    ...data,
  })
/**
 * Receives a card that is free or that the member has earned. Afterwards, `isReceive` of the card is 1.
 * Bought cards don't need this call: the service gives or extends them once the payment has succeeded.
 */
export const bindCardUpdate = (data: { id: Id }) =>
  sendOnce({
    name: `equityCard ${data.id}`,
    resultPage: 'MyEquityCard',
    send: () => minRequest.post('/membra-web/frontapi/myequitycard/bind/update', data),
    find: async () => (await getDetailCard(data)).data?.isReceive === 1,
  })
