import type { OrderSourceFilter } from '@/api/my-order'

export const scanAndGo = 7
export const neighbourhood = 17

/** Both have lists of their own; the mall's shows all other orders. */
export const sourceFilter = (source?: number): OrderSourceFilter =>
  source ? { orderSourceList: [source] } : { excludeOrderSourceList: `${neighbourhood},${scanAndGo}` }
