import type { MakerPromotableGoods, MakerShopGoods } from '@/api/maker'
import type { MpPriceStock } from '@/api/price'

/** Goods in a maker's shop window, or goods that the maker can add to it. */
export type WindowRow = MakerPromotableGoods &
  Partial<MpPriceStock> &
  Partial<Pick<MakerShopGoods, 'id' | 'merchantId' | 'sortIndex'>> & {
    /** Whether the goods are already in the maker's shop window. */
    isAdd?: boolean
  }

export const toWindowRows = (rows: MakerShopGoods[] | null | undefined): WindowRow[] =>
  (rows ?? []).map(({ productName, ...goods }) => ({ ...goods, mpName: productName }))
