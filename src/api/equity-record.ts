import { getList } from './requests'
import type { Amount, Paging } from './types'

export interface EquityCardRecord {
  name?: string
  /** Length of the card's validity, in ms. Missing means unlimited. */
  expirationTime?: number
  /** Price that the member has paid. */
  price?: Amount
  bindTime: number
}

/** Returns the history of cards that the member has received. */
export const getCardList = (data: Paging) =>
  getList<EquityCardRecord>('/membra-web/frontapi/myequitycard/record/list', data)
