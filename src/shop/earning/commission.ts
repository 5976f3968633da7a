import type { ProductCommission } from '@/api/distribution'
import { pointPriceOf, type GoodsPrice } from '@/utils/goods-price'

/** The price by which goods are promoted: one of 0 is none. */
export const promotedPrice = ({ productPriceSale, hermesPrice, salePriceWithTax }: GoodsPrice) =>
  productPriceSale || hermesPrice || salePriceWithTax

/** In yuan, for each item that a friend buys. A share of a price that isn't known yet isn't known either. */
export function commissionOf({ primarySaleCom = 0, comCalcType }: Partial<ProductCommission>, goods: GoodsPrice) {
  // Points earn nobody anything.
  const price = pointPriceOf(goods)?.amount ?? promotedPrice(goods)
  if (!comCalcType && price == null) return undefined
  // As it is credited: 5 % of 19.90 are 1.00, though 19.9 * 0.05 is a trifle less than 0.995.
  const cents = comCalcType ? primarySaleCom * 100 : (primarySaleCom * Math.round(price! * 100)) / 100
  return cents < 1 ? 0 : Math.round(cents) / 100
}
