import { now } from '../tools/clock'
import { dropRows, table } from '../tools/table'
import { messages } from '../message/messages'
import { departures } from './departures'
import { goodsOf } from './goods'

/** Who wants to be told when sold-out goods are back, and how. */
export interface ArrivalNotice {
  memberId: number
  /** A product or one SKU. */
  mpId: number
  bySms: boolean
  inApp: boolean
}

export const arrivalNotices = table<ArrivalNotice>('arrival-notices', () => [])

/** What has come in since the shop was filled. */
export const arrivals = table<{ skuId: number; num: number }>('arrivals', () => [])

/** The goods are back, and everybody who has waited for them, or for any of their kind, is told once. */
export function restock(mpId: number) {
  const { product, sku } = goodsOf(mpId) ?? {}
  if (!product) return
  const back = sku ? [sku] : product.skus
  for (const { id } of back) {
    arrivals.push({ skuId: id, num: 50 })
    dropRows(departures, ({ skuId }) => skuId === id)
  }
  const isOver = (notice: ArrivalNotice) => [product, ...back].some(({ id }) => id === notice.mpId)
  for (const { memberId, inApp } of arrivalNotices.filter(isOver))
    if (inApp)
      messages.push({
        memberId,
        title: '到货通知',
        content: `您关注的“${product.name}”已到货，数量有限，先到先得。`,
        sentAt: now(),
      })
  dropRows(arrivalNotices, isOver)
}
