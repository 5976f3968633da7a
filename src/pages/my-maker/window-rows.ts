import type { MakerPromotableGoods, MakerShopGoods } from '@/api/maker'
import type { MpPriceStock } from '@/api/price'

/** Goods that are in a maker's shop window, or could be. */
export type WindowRow = MakerPromotableGoods &
  Partial<MpPriceStock> &
  Partial<Pick<MakerShopGoods, 'id' | 'merchantId' | 'sortIndex'>> & {
    /** It is in the maker's window. */
    isAdd?: boolean
  }

export const chosenRows = (rows: MakerShopGoods[] | null | undefined): WindowRow[] =>
  (rows ?? []).map(({ productName, ...goods }) => ({ ...goods, mpName: productName }))
