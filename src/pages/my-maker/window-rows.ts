import type { MakerPromotableGoods, MakerShopGoods } from '@/api/maker'
import type { MpPriceStock } from '@/api/price'
import type { Id } from '@/api/types'
import { addGoodsPrices } from '@/shop/goods/goods-details'
import type { GoodsRow } from '@/shop/goods/goods-settings'
import { noteFailure } from '@/utils/failures'

/** Goods that are in a maker's shop window, or could be. */
export type WindowRow = MakerPromotableGoods &
  Partial<MpPriceStock> &
  Partial<Pick<MakerShopGoods, 'id' | 'merchantId' | 'sortIndex'>> & {
    /** It is in the maker's window. */
    isAdd?: boolean
  }

export const chosenRows = (rows: MakerShopGoods[] | null | undefined): WindowRow[] =>
  (rows ?? []).map(({ productName, ...goods }) => ({ ...goods, mpName: productName }))

/** The rows show at once: with the prices that are known of those before, until the new ones come. */
export function withPrices<Row extends GoodsRow & { mpId: Id }>(rows: Row[], before: Row[]): Row[] {
  const known = new Map(before.map((row) => [String(row.mpId), row]))
  const shown = rows.map((row) => ({ ...known.get(String(row.mpId)), ...row }))
  addGoodsPrices(shown).catch((error) => noteFailure('window prices', error))
  return shown
}
