/*
 * Gives product rows default price fields at once and has the loaded prices added later to the
 * same objects.
 */
import type { DesignatedProduct } from '@/api/distribution'
import { addGoodsPrices } from '@/shop/goods/goods-details'
import type { GoodsRow } from '@/shop/goods/goods-settings'
import { noteFailure } from '@/utils/failures'
import { type GoodsPrice, GoodsPriceModel } from '@/utils/goods-price'

/** Rows to show at once; their prices are written onto them when they come. */
export function withPrices<Row extends DesignatedProduct>(rows?: Row[] | null): (Row & GoodsPrice)[] {
  // The row is spread last, so prices that it already has replace the defaults.
  const goods = (rows ?? []).map((row) => ({ ...new GoodsPriceModel(), ...row }))
  // This isn't awaited; if it fails, the failure is noted and the caller still has its rows.
  addGoodsPrices(goods as unknown as GoodsRow[]).catch((error) => noteFailure('prices', error))
  return goods
}

/**
 * `||` also passes over a price of 0 or an empty one.
 */
export const priceOf = ({ productPriceSale, hermesPrice, salePriceWithTax }: GoodsPrice) =>
  productPriceSale || hermesPrice || salePriceWithTax
