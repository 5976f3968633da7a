import type { Id } from '@/api/types'
import { keepWritten } from '@/shop/block/write-onto'
import { logUnlessRefused } from '@/utils/failures'
import { addGoodsPrices, noPrice, type PricedGoods } from './goods-details'

export type Priced<Row> = Row & PricedGoods

interface Options<Row> {
  /** Name of the field that identifies a row. */
  key?: keyof Row
  /** Loads prices and, for some lists, other details, and writes them onto the rows. */
  complete?: (rows: Priced<Row>[]) => Promise<unknown>
}

/**
 * Returns rows that can be shown at once, and starts loading their prices. Until these arrive, a row has the price that
 * it was shown with before or, for a new row, the price from the list's own service.
 */
export function withPrices<Row extends { mpId: Id }>(
  rows: Row[],
  before: Priced<Row>[] = [],
  { key = 'mpId', complete = addGoodsPrices }: Options<Row> = {},
): Priced<Row>[] {
  const priced = new Map(before.filter(({ pricedIn }) => pricedIn).map((row) => [String(row[key]), row]))
  const shown = keepWritten(rows as Priced<Row>[], key, before)
  for (const row of shown) {
    const price = Object.entries(priced.get(String(row[key])) ?? {}).filter(([name]) => name in noPrice)
    Object.assign(row, Object.fromEntries(price))
  }
  complete(shown).catch((error) => logUnlessRefused('prices', error))
  return shown
}
