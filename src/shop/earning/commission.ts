import type { ProductCommission } from '@/api/distribution'
import type { GoodsPrice } from '@/utils/goods-price'

/** In yuan, for each item that a friend buys. */
export function commissionOf({ primarySaleCom = 0, comCalcType }: Partial<ProductCommission>, goods: GoodsPrice) {
  const price = goods.productPriceSale ?? goods.hermesPrice ?? goods.salePriceWithTax ?? 0
  const amount = comCalcType ? Number(primarySaleCom) : (Number(primarySaleCom) * price) / 100
  return amount < 0.01 ? 0 : amount
}
