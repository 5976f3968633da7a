import { messages } from '../message/messages'
import { stationById, type Station } from '../position/stations'
import { now } from '../tools/clock'
import { isWaiting, orders, ordersOf, orderStatus, upToDate, type Order, type OrderLine } from './orders'
import { hasArrived, parcelsOf, type Parcel } from './parcels'
import { isCollected } from './pickup-codes'
import { sentNum } from './return-cases'
import { shipOrder } from './returns'

/** One parcel with the goods of several neighbours. */
export interface StationParcel extends Parcel {
  orders: Order[]
  /** The same goods of all orders together. */
  goods: OrderLine[]
}

/** What is sent of these orders, or of some of their lines, the same goods together. */
export function goodsSent(shares: { order: Order; lineIds?: number[] }[]) {
  const found = new Map<string, OrderLine>()
  for (const { order, lineIds } of shares)
    for (const line of order.lines.filter(({ id }) => !lineIds || lineIds.includes(id))) {
      const key = `${line.skuId} ${line.price}`
      const num = sentNum(order, line) + (found.get(key)?.num ?? 0)
      if (num) found.set(key, { ...line, num })
    }
  return [...found.values()]
}

/** The latest first. */
export function parcelsFor(stationId?: number): StationParcel[] {
  const sent = orders.filter((order) => !!order.shippedAt && !!order.stationId && order.stationId === stationId)
  const shares = sent.flatMap((order) => parcelsOf(order).map((parcel) => ({ parcel, order })))
  return [...new Set(shares.map(({ parcel }) => parcel.code))]
    .map((code) => {
      const own = shares.filter(({ parcel }) => parcel.code === code)
      const goods = goodsSent(own.map(({ parcel, order }) => ({ order, lineIds: parcel.lineIds })))
      return { ...own[0].parcel, orders: own.map(({ order }) => order), goods }
    })
    .toSorted((a, b) => Number(hasArrived(a)) - Number(hasArrived(b)) || b.sentAt - a.sentAt)
}

/** Paid, and not yet sent. */
export const ordersFor = ({ id }: Station) =>
  orders
    .filter(({ stationId }) => stationId === id)
    .map(upToDate)
    .filter((order) => order.status === orderStatus.toShip && !isWaiting(order))

export function shipTo(station: Station) {
  const shippedAt = now()
  for (const order of ordersFor(station)) {
    shipOrder(order)
    if (order.status === orderStatus.toReceive) order.shippedAt = shippedAt
  }
}

/** Buyers are told once what waits for them; whoever looks at their messages finds it so. */
export function tellOfArrivals(memberId: number) {
  for (const order of ordersOf(memberId).filter((order) => order.stationId && isCollected(order)))
    for (const parcel of parcelsOf(order).filter((parcel) => !parcel.isTold && hasArrived(parcel))) {
      parcel.isTold = true
      const goods = order.lines.filter(({ id }) => parcel.lineIds.includes(id)).map(({ name }) => name)
      messages.push({
        memberId,
        title: '提货通知',
        content: `您购买的${goods.join('、')}已到达${stationById(order.stationId)?.name ?? '自提点'}，请凭订单中的核销码提货。`,
        sentAt: parcel.receivedAt ?? parcel.arrivesAt,
      })
    }
}
