import { now } from '../tools/clock'
import { dropRows, table } from '../tools/table'
import { messages } from '../message/messages'
import { soldPieces } from './sold-pieces'
import { productAndSkuById } from './goods'

/** Member's wish for a message when sold-out goods are available again. */
export interface ArrivalNotice {
  memberId: number
  /** Id of a product or of one of its SKUs. */
  mpId: number
  bySms: boolean
  inApp: boolean
}

export const arrivalNotices = table<ArrivalNotice>('arrival-notices', () => [])

/**
 * Number of pieces of each SKU that were restocked on the operator's page (`/sandbox/`). These numbers replace the
 * stock that the sandbox began with.
 */
export const restockedPieces = table<{ skuId: number; num: number }>('arrivals', () => [])

/**
 * Fills up the stock of a product, or of one of its SKUs, and informs the members who have asked for a message in the
 * app.
 */
export function restockAndNotify(mpId: number) {
  const { product, sku } = productAndSkuById(mpId) ?? {}
  if (!product) return
  const restockedSkus = sku ? [sku] : product.skus
  for (const { id } of restockedSkus) {
    restockedPieces.push({ skuId: id, num: 50 })
    dropRows(soldPieces, ({ skuId }) => skuId === id)
  }
  const isForRestockedGoods = (notice: ArrivalNotice) =>
    [product, ...restockedSkus].some(({ id }) => id === notice.mpId)
  for (const { memberId, inApp } of arrivalNotices.filter(isForRestockedGoods))
    if (inApp)
      messages.push({
        memberId,
        title: '到货通知',
        content: `您关注的“${product.name}”已到货，数量有限，先到先得。`,
        sentAt: now(),
      })
  dropRows(arrivalNotices, isForRestockedGoods)
}
