import type { Station } from '../position/stations'
import { now } from '../tools/clock'
import { isWaiting, orders, orderStatus, upToDate, type Order, type OrderLine } from './orders'
import { hasArrived, parcelsOf, type Parcel } from './parcels'
import { sentNum } from './return-cases'
import { shipOrder } from './returns'

/** Parcel for a station. It can contain the goods of several neighbours. */
export interface StationParcel extends Parcel {
  orders: Order[]
  /** Goods of all orders in the parcel, with equal goods added up. */
  goods: OrderLine[]
}

/**
 * Returns the goods that are sent for these orders. Lines with the same variant and the same price are added up. If
 * `lineIds` is given, only these order lines count.
 */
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

/**
 * Returns the parcels for a station. Those on their way come before those that have arrived, and within each group the
 * latest comes first.
 */
export function parcelsFor(stationId?: number): StationParcel[] {
  const sent = orders.filter((order) => !!order.stationId && order.stationId === stationId)
  const shares = sent.flatMap((order) => parcelsOf(order).map((parcel) => ({ parcel, order })))
  return [...new Set(shares.map(({ parcel }) => parcel.code))]
    .map((code) => {
      const own = shares.filter(({ parcel }) => parcel.code === code)
      const goods = goodsSent(own.map(({ parcel, order }) => ({ order, lineIds: parcel.lineIds })))
      return { ...own[0].parcel, orders: own.map(({ order }) => order), goods }
    })
    .toSorted((a, b) => Number(hasArrived(a)) - Number(hasArrived(b)) || b.sentAt - a.sentAt)
}

/** Returns the orders for a station that can be sent now. */
export const ordersFor = ({ id }: Station) =>
  orders
    .filter(({ stationId }) => stationId === id)
    .map(upToDate)
    .filter((order) => order.status === orderStatus.toShip && !isWaiting(order))

export function shipTo(station: Station) {
  const sentAt = now()
  for (const order of ordersFor(station)) shipOrder(order, order.parts, sentAt)
}
