/** Where an order comes from, as the order services number it. */
export const orderSource = {
  groupBuy: 1,
  points: 6,
  scanAndGo: 7,
  /** A deposit first, the balance later. */
  presell: 9,
  /** Bought together by a neighbourhood. */
  neighbourhood: 17,
} as const
