import type { BargainOrder } from '@/api/bargain'

const reached = 3

/**
 * What is taken off, and what is still to go. The one may be left out before the first cut, the other once the lowest price
 * is reached: then there is none. Else it isn't known.
 */
export const bargainWay = ({
  status,
  bargainPrice,
  needPrice,
}: Pick<BargainOrder, 'status' | 'bargainPrice' | 'needPrice'>) => ({
  cut: bargainPrice ?? (status === reached ? NaN : 0),
  rest: needPrice ?? (status === reached ? 0 : NaN),
})
