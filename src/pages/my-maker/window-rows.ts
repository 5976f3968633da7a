import type { MakerPromotableGoods, MakerShopGoods } from '@/api/maker'
import type { MpPriceStock } from '@/api/price'
import type { Id } from '@/api/types'
import { addGoodsPrices } from '@/shop/goods/goods-details'
import { noteFailure } from '@/utils/failures'

/** Goods that are in a maker's shop window, or could be. */
export type WindowRow = Partial<MpPriceStock> &
  Partial<Omit<MakerShopGoods, 'mpId'>> &
  Partial<Omit<MakerPromotableGoods, 'mpId'>> & {
    mpId: Id
    /** It is in the maker's window. */
    isAdd?: boolean
  }

/** The rows show at once, their prices when they come. */
export function withPrices(rows: WindowRow[] | null | undefined): WindowRow[] {
  const shown = rows ?? []
  addGoodsPrices(shown).catch((error) => noteFailure('window prices', error))
  return shown
}
