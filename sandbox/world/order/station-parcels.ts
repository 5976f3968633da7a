import type { Station } from '../position/stations'
import { now } from '../tools/clock'
import { isShippingBlocked, orders, orderStatus, bringOrderUpToDate, type Order, type OrderLine } from './orders'
import { hasParcelArrived, parcelsOf, type Parcel } from './parcels'
import { pieceCountToSend } from './return-cases'
import { shipOrder } from './return-actions'

/** Parcel for a pickup station. It can contain the goods of several neighbours. */
export interface StationParcel extends Parcel {
  orders: Order[]
  /** Goods of all orders in the parcel, with equal goods added up. */
  goods: OrderLine[]
}

/**
 * Returns the goods that are sent for these orders. Lines with the same variant and the same price are added up. If
 * `lineIds` is given, only these order lines count.
 */
export function sumUpSentGoods(shares: { order: Order; lineIds?: number[] }[]) {
  const found = new Map<string, OrderLine>()
  for (const { order, lineIds } of shares)
    for (const line of order.lines.filter(({ id }) => !lineIds || lineIds.includes(id))) {
      const key = `${line.skuId} ${line.price}`
      const num = pieceCountToSend(order, line) + (found.get(key)?.num ?? 0)
      if (num) found.set(key, { ...line, num })
    }
  return [...found.values()]
}

/**
 * Returns the parcels for a station. Those on their way come before those that have arrived, and within each group the
 * latest comes first.
 */
export function parcelsForStation(stationId?: number): StationParcel[] {
  const sent = orders.filter((order) => !!order.stationId && order.stationId === stationId)
  const shares = sent.flatMap((order) => parcelsOf(order).map((parcel) => ({ parcel, order })))
  return [...new Set(shares.map(({ parcel }) => parcel.code))]
    .map((code) => {
      const parcelShares = shares.filter(({ parcel }) => parcel.code === code)
      const goods = sumUpSentGoods(parcelShares.map(({ parcel, order }) => ({ order, lineIds: parcel.lineIds })))
      return { ...parcelShares[0].parcel, orders: parcelShares.map(({ order }) => order), goods }
    })
    .toSorted((a, b) => Number(hasParcelArrived(a)) - Number(hasParcelArrived(b)) || b.sentAt - a.sentAt)
}

/** Returns the orders for a station that can be sent now. */
export const ordersToShipToStation = ({ id }: Station) =>
  orders
    .filter(({ stationId }) => stationId === id)
    .map(bringOrderUpToDate)
    .filter((order) => order.status === orderStatus.toShip && !isShippingBlocked(order))

export function shipOrdersToStation(station: Station) {
  const sentAt = now()
  for (const order of ordersToShipToStation(station)) shipOrder(order, order.parts, sentAt)
}
