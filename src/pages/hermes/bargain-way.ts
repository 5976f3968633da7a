import type { BargainOrder } from '@/api/bargain'
import { bargainStatuses } from '@/api/codes/promotion'

/**
 * What is taken off, and what is still to go. The one may be left out before the first cut, the other once the lowest price
 * is reached: then there is none. Else it isn't known.
 */
export const bargainWay = ({
  status,
  bargainPrice,
  needPrice,
}: Pick<BargainOrder, 'status' | 'bargainPrice' | 'needPrice'>) => ({
  cut: bargainPrice ?? (status === bargainStatuses.succeeded ? NaN : 0),
  rest: needPrice ?? (status === bargainStatuses.succeeded ? 0 : NaN),
})
