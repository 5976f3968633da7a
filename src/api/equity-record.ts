import { getList } from './ask'
import type { Amount, Paging } from './types'

export interface EquityCardRecord {
  name?: string
  /** How long the card lasts, in ms; nothing: for ever. */
  expirationTime?: number
  /** What was paid for it. */
  price?: Amount
  bindTime: number
}

/** The cards that the member has taken. */
export const getCardList = (data: Paging) =>
  getList<EquityCardRecord>('/membra-web/frontapi/myequitycard/record/list', data)
