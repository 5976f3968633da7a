import type { OrderSourceFilter } from '@/api/my-order'
import { orderSource } from '@/api/order-source'

const { neighbourhood, scanAndGo } = orderSource

/** Both have lists of their own; the mall's shows all other orders. */
export const sourceFilter = (source?: number): OrderSourceFilter =>
  source ? { orderSourceList: [source] } : { excludeOrderSourceList: `${neighbourhood},${scanAndGo}` }
