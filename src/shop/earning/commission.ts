import type { ProductCommission } from '@/api/distribution'
import type { GoodsPrice } from '@/utils/goods-price'

/** In yuan, for each item that a friend buys. A share of a price that isn't known yet isn't known either. */
export function commissionOf({ primarySaleCom = 0, comCalcType }: Partial<ProductCommission>, goods: GoodsPrice) {
  const usual = goods.productPriceSale || goods.hermesPrice || goods.salePriceWithTax
  // Points earn nobody anything.
  const price = goods.pointPriceVO?.amount ?? usual
  if (!comCalcType && price == null) return undefined
  // As it is credited: 5 % of 19.90 are 1.00, though 19.9 * 0.05 is a trifle less than 0.995.
  const cents = comCalcType ? Number(primarySaleCom) * 100 : (Number(primarySaleCom) * Math.round(price! * 100)) / 100
  return cents < 1 ? 0 : Math.round(cents) / 100
}
