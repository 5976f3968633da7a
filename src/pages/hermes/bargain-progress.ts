import type { BargainOrder } from '@/api/bargain'
import { bargainStatuses } from '@/api/codes/promotion'

/**
 * Returns by how many yuan a bargain's price has been cut so far (`cut`), and how many yuan are left to the lowest
 * price (`rest`). The server may leave out `bargainPrice` before the first cut, and `needPrice` at the end: both are 0
 * then.
 */
export const bargainProgressOf = ({
  status,
  bargainPrice,
  needPrice,
}: Pick<BargainOrder, 'status' | 'bargainPrice' | 'needPrice'>) => ({
  cut: bargainPrice ?? (status === bargainStatuses.succeeded ? NaN : 0),
  rest: needPrice ?? (status === bargainStatuses.succeeded ? 0 : NaN),
})
