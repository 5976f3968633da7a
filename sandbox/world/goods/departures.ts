import { table } from '../tools/table'

/** What has been sold since the shop was filled, by warehouse. */
export const departures = table<{ skuId: number; warehouse: number; num: number }>('departures', () => [])

const rowOf = (skuId: number, warehouse: number) =>
  departures.find((row) => row.skuId === skuId && row.warehouse === warehouse)

export const departedFrom = (skuId: number, warehouse: number) => rowOf(skuId, warehouse)?.num ?? 0

export function takeFromStock(skuId: number, warehouse: number, num: number) {
  const row = rowOf(skuId, warehouse)
  if (row) row.num += num
  else departures.push({ skuId, warehouse, num })
}
