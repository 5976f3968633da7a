import { table } from '../tools/table'

export interface Departure {
  skuId: number
  warehouse: number
  num: number
}

/** Pieces that were sold since the stock was last filled up, for each warehouse. */
export const departures = table<Departure>('departures', () => [])

const rowOf = (skuId: number, warehouse: number) =>
  departures.find((row) => row.skuId === skuId && row.warehouse === warehouse)

export const departedFrom = (skuId: number, warehouse: number) => rowOf(skuId, warehouse)?.num ?? 0

export function takeFromStock({ skuId, warehouse, num }: Departure) {
  const row = rowOf(skuId, warehouse)
  if (row) row.num += num
  else departures.push({ skuId, warehouse, num })
}

/** Puts returned pieces back into the stock. If the stock was filled up since the sale, nothing changes. */
export function returnToStock({ skuId, warehouse, num }: Departure) {
  const row = rowOf(skuId, warehouse)
  if (row) row.num -= num
}
