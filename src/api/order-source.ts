import type { OrderSourceFilter } from './my-order'

/** Where an order comes from, as the order services number it. */
export const orderSource = {
  mall: 0,
  groupBuy: 1,
  points: 6,
  scanAndGo: 7,
  /** A deposit first, the balance later. */
  presell: 9,
  /** Bought together by a neighbourhood. */
  neighbourhood: 17,
  /** As the mall's, but its page doesn't show the `statusDescribe`. */
  undescribed: 20,
} as const

/** Neighbours' and scanned orders have lists of their own; the mall's shows all others. */
export const sourceFilter = (source?: number): OrderSourceFilter =>
  source
    ? { orderSourceList: [source] }
    : { excludeOrderSourceList: `${orderSource.neighbourhood},${orderSource.scanAndGo}` }
