import type { ProductCommission } from '@/api/distribution'
import { pointPriceOf, type GoodsPrice } from '@/utils/goods-price'

/** Returns the selling price of goods that members share for a commission. A price of 0 counts as missing. */
export const sharedGoodsPriceOf = ({ productPriceSale, hermesPrice, salePriceWithTax }: GoodsPrice) =>
  productPriceSale || hermesPrice || salePriceWithTax

/**
 * Returns the commission for each piece that a friend buys, in yuan. Returns `undefined` if the commission depends on a
 * price that isn't known yet.
 */
export function commissionOf({ primarySaleCom = 0, comCalcType }: Partial<ProductCommission>, goods: GoodsPrice) {
  // Goods for points earn a commission only on the part that is paid in money.
  const price = pointPriceOf(goods)?.amount ?? sharedGoodsPriceOf(goods)
  if (!comCalcType && price == null) return undefined
  // The commission is calculated in cents, as the service does: 5 % of 19.90 yuan are 1.00. In yuan, 19.9 * 0.05 would
  // be slightly less than 0.995, and be rounded to 0.99.
  const cents = comCalcType ? primarySaleCom * 100 : (primarySaleCom * Math.round(price! * 100)) / 100
  return cents < 1 ? 0 : Math.round(cents) / 100
}
