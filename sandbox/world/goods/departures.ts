import { table } from '../tools/table'

export interface Departure {
  skuId: number
  warehouse: number
  num: number
}

/** What has been sold since the shop was filled, by warehouse. */
export const departures = table<Departure>('departures', () => [])

const rowOf = (skuId: number, warehouse: number) =>
  departures.find((row) => row.skuId === skuId && row.warehouse === warehouse)

export const departedFrom = (skuId: number, warehouse: number) => rowOf(skuId, warehouse)?.num ?? 0

export function takeFromStock({ skuId, warehouse, num }: Departure) {
  const row = rowOf(skuId, warehouse)
  if (row) row.num += num
  else departures.push({ skuId, warehouse, num })
}

/** Nothing is left to bring back where the shelf was filled anew. */
export function returnToStock({ skuId, warehouse, num }: Departure) {
  const row = rowOf(skuId, warehouse)
  if (row) row.num -= num
}
