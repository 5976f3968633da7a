import { html } from 'hono/html'
import { barcodeOf } from '../services/product/info'
import {
  arrivalNotices,
  productAndSkuById,
  memberName,
  nearbyStores,
  priceOf,
  restockAndNotify,
  storeProducts,
} from '../world'
import type { Section } from './section'

export const arrivalNoticesSection: Section = {
  title: '到货通知',
  rows: () =>
    arrivalNotices.map(({ mpId, memberId }) => ({
      id: mpId,
      cells: { 商品: productAndSkuById(mpId)!.product.name, 会员: memberName(memberId) },
      actions: { 补货并通知: () => restockAndNotify(mpId) },
    })),
}

/**
 * Barcodes of goods in the nearby stores. With these barcodes, scan shopping (members scan goods in the store with
 * their phone) can be tried at a desk.
 */
export const shelfBarcodesSection: Section = {
  title: '门店货架',
  rows: () =>
    nearbyStores.flatMap(({ id, name }) =>
      storeProducts(id)
        .filter((product) => priceOf(product, product.skus[0]).stock)
        .slice(0, 3)
        .map((product) => ({
          cells: { 门店: name, 商品: product.name, 条形码: html`<code>${barcodeOf(product.skus[0])}</code>` },
        })),
    ),
}
