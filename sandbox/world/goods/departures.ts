import { table } from '../tools/table'

export interface Departure {
  skuId: number
  warehouse: number
  num: number
}

/** Number of pieces of each SKU that a warehouse has sold since the stock was last filled up. */
export const departures = table<Departure>('departures', () => [])

const rowOf = (skuId: number, warehouse: number) =>
  departures.find((row) => row.skuId === skuId && row.warehouse === warehouse)

export const departedFrom = (skuId: number, warehouse: number) => rowOf(skuId, warehouse)?.num ?? 0

export function subtractFromStock({ skuId, warehouse, num }: Departure) {
  const row = rowOf(skuId, warehouse)
  if (row) row.num += num
  else departures.push({ skuId, warehouse, num })
}

/** Puts returned pieces back into the stock. Nothing changes if the stock was filled up and nothing was sold since. */
export function returnToStock({ skuId, warehouse, num }: Departure) {
  const row = rowOf(skuId, warehouse)
  if (row) row.num -= num
}
