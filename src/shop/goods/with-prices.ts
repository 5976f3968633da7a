import type { Id } from '@/api/types'
import { keepAssignedFields } from '@/shop/block/assign-by-key'
import { logUnlessRefused } from '@/utils/failures'
import { addGoodsPrices, emptyPriceFields, type PricedGoods } from './goods-details'

export type Priced<Row> = Row & PricedGoods

interface Options<Row> {
  /** Name of the field that identifies a row. */
  key?: keyof Row
  /** Loads prices and, for some lists, other details, and writes them onto the rows. */
  addDetails?: (rows: Priced<Row>[]) => Promise<unknown>
}

/**
 * Returns rows that can be shown at once, and starts loading their prices. Until these arrive, a row has the price that
 * it was shown with before or, for a new row, the price from the list's own service.
 */
export function withOldPricesWhileLoading<Row extends { mpId: Id }>(
  rows: Row[],
  before: Priced<Row>[] = [],
  { key = 'mpId', addDetails = addGoodsPrices }: Options<Row> = {},
): Priced<Row>[] {
  const rowsWithPrice = new Map(before.filter(({ pricedIn }) => pricedIn).map((row) => [String(row[key]), row]))
  const rowsToShow = keepAssignedFields(rows as Priced<Row>[], key, before)
  for (const row of rowsToShow) {
    const price = Object.entries(rowsWithPrice.get(String(row[key])) ?? {}).filter(([name]) => name in emptyPriceFields)
    Object.assign(row, Object.fromEntries(price))
  }
  addDetails(rowsToShow).catch((error) => logUnlessRefused('prices', error))
  return rowsToShow
}
