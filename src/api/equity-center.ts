import { withDefaultsOnFirstPage } from '@/utils/with-defaults'
import { getRecord } from './requests'
import type { EquityCard } from './equity-card'
import type { Amount, Paging } from './types'

/**
 * Equity cards on offer, with the amount that the member has spent so far and the member's points, which some cards
 * require.
 */
export interface EquityOffers {
  /** Cards on offer, without those that the member has and can't renew. */
  details?: { list?: EquityCard[]; total?: number }
  orderMoney: Amount
  totalPoint: number
}

/** Returns the equity cards on offer. */
export const getCardList = (data: Paging) =>
  getRecord<EquityOffers>('/membra-web/frontapi/myequitycard/center/list', data).then(
    withDefaultsOnFirstPage({ orderMoney: 0, totalPoint: 0 }, data.page === 1),
  )
