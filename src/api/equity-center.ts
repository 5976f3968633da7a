import { orNoneAtFirst } from '@/utils/or-none'
import { getRecord } from './ask'
import type { EquityCard } from './equity-card'
import type { Amount, Paging } from './types'

/** The cards on offer, and what counts towards them: what the member has spent so far, and their points. */
export interface EquityOffers {
  /** Without those that the member holds, unless they can be renewed. */
  details?: { list?: EquityCard[]; total?: number }
  orderMoney: Amount
  totalPoint: number
}

/** The cards on offer. */
export const getCardList = (data: Paging) =>
  getRecord<EquityOffers>('/membra-web/frontapi/myequitycard/center/list', data).then(
    orNoneAtFirst({ orderMoney: 0, totalPoint: 0 }, data.page === 1),
  )
