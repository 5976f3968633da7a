import type { Id } from '@/api/types'
import { keepWritten } from '@/shop/block/write-onto'
import { noteFailure } from '@/utils/failures'
import type { GoodsPrice } from '@/utils/goods-price'
import { addGoodsPrices } from './goods-details'
import type { GoodsRow } from './goods-settings'

/** The rows show at once: with the prices that are known of those before, until the new ones come. */
export function withPrices<Row extends { mpId: Id }>(rows: Row[], before: Row[] = []): (Row & GoodsPrice)[] {
  const shown = keepWritten(rows, 'mpId', before)
  addGoodsPrices(shown as unknown as GoodsRow[]).catch((error) => noteFailure('prices', error))
  return shown
}
