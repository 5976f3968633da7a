import { minRequest } from '@/utils/request/min-request'
import type { PagedReply, Paging } from './types'

export interface EquityCardRecord {
  name?: string
  /** How long the card lasts, in ms; nothing: for ever. */
  expirationTime?: number
  price?: number
  bindTime: number
}

/** The cards that the member has taken. */
export const getCardList = (data: Paging): Promise<PagedReply<EquityCardRecord>> =>
  minRequest.get('/membra-web/frontapi/myequitycard/record/list', data)
