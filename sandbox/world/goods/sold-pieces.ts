import { table } from '../tools/table'

export interface SoldPieces {
  skuId: number
  warehouse: number
  num: number
}

/** Number of pieces of each SKU that a warehouse has sold since the stock was last filled up. */
export const soldPieces = table<SoldPieces>('departures', () => [])

const findSoldPieces = (skuId: number, warehouse: number) =>
  soldPieces.find((row) => row.skuId === skuId && row.warehouse === warehouse)

export const soldPieceCountOf = (skuId: number, warehouse: number) => findSoldPieces(skuId, warehouse)?.num ?? 0

export function subtractFromStock({ skuId, warehouse, num }: SoldPieces) {
  const row = findSoldPieces(skuId, warehouse)
  if (row) row.num += num
  else soldPieces.push({ skuId, warehouse, num })
}

/**
 * Puts returned pieces back into the stock. If nothing was sold since the stock was last filled up, the stock is still
 * full, and nothing changes.
 */
export function returnToStock({ skuId, warehouse, num }: SoldPieces) {
  const row = findSoldPieces(skuId, warehouse)
  if (row) row.num -= num
}
