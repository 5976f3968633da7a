import type { ProductCommission } from '@/api/distribution'
import type { GoodsPrice } from '@/utils/goods-price'

/** In yuan, for each item that a friend buys. */
export function commissionOf({ primarySaleCom = 0, comCalcType }: Partial<ProductCommission>, goods: GoodsPrice) {
  const usual = goods.productPriceSale || goods.hermesPrice || goods.salePriceWithTax || 0
  // Points earn nobody anything.
  const price = goods.pointPriceVO?.amount ?? usual
  // As it is credited: 5 % of 19.90 are 1.00, though 19.9 * 0.05 is a trifle less than 0.995.
  const cents = comCalcType ? Number(primarySaleCom) * 100 : (Number(primarySaleCom) * Math.round(price * 100)) / 100
  return cents < 1 ? 0 : Math.round(cents) / 100
}
