import type { Id } from '@/api/types'
import { keepWritten } from '@/shop/block/write-onto'
import { noteFailure } from '@/utils/failures'
import { addGoodsPrices, noPrice, type PricedGoods } from './goods-details'

export type Priced<Row> = Row & PricedGoods

interface Options<Row> {
  /** What tells rows apart. */
  key?: keyof Row
  /** Writes the prices onto the rows and, for some lists, what else only other services know. */
  complete?: (rows: Priced<Row>[]) => Promise<unknown>
}

/**
 * The rows show at once, until their prices come: with the price that those before were shown with or, if they had none,
 * that of their own list.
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
  complete(shown).catch((error) => noteFailure('prices', error))
  return shown
}
