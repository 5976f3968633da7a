import { getList } from './ask'
import type { Paging } from './types'

export interface EquityCardRecord {
  name?: string
  /** How long the card lasts, in ms; nothing: for ever. */
  expirationTime?: number
  price?: number
  bindTime: number
}

/** The cards that the member has taken. */
export const getCardList = (data: Paging) =>
  getList<EquityCardRecord>('/membra-web/frontapi/myequitycard/record/list', data)
