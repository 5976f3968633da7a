import { randomBytes } from 'node:crypto'
import { regions } from '../address/regions'
import { fromGridPosition, toGridPosition } from '../position/map-places'
import { stationById } from '../position/stations'
import { storeById } from '../store/stores'
import { hour, minute, now } from '../tools/clock'
import { seededInteger, seededPick } from '../tools/seeded-random'
import { table } from '../tools/table'
import { deliveryMethodIds, isNeverSent, linesOfSubOrder, findSubOrder } from './sub-orders'
import type { Order, OrderLine, SubOrder } from './orders'
import { pieceCountToSend } from './return-cases'

/** Goods of an order that a store sends together. */
export interface Parcel {
  /** Random code, so that nobody can guess the parcels of others. */
  code: string
  orderCode: string
  storeId: number
  lineIds: number[]
  sentAt: number
  /** Time at which the parcel will arrive or has arrived. */
  arrivesAt: number
  carrier: string
  waybill: string
  /** Person who delivers the parcel to the door. For nearby stores, this is the rider. */
  courier: { name: string; mobile: string }
  isByRider: boolean
  /**
   * Id of the station to which the parcel is sent. Goods that a store sends to a station at the same time are one
   * parcel: each order has a row, and all rows have the same `code`.
   */
  stationId?: number
  receivedAt?: number
}

export const parcels = table<Parcel>('parcels', () => [])

const maxLinesPerParcel = 3
const courierNames = '周师傅 李师傅 王师傅 陈师傅 赵师傅 孙师傅'.split(' ')

/**
 * Divides the goods of a store into parcels. Goods for a station stay together, since the buyer collects them with one
 * code.
 */
function divideIntoParcels(order: Order, subOrder: SubOrder) {
  const lines = linesOfSubOrder(order, subOrder).filter(
    (line) => !isNeverSent(order, line) && pieceCountToSend(order, line),
  )
  if (subOrder.pickupPoint) return lines.length ? [lines] : []
  return lines.flatMap((_, index): OrderLine[][] =>
    index % maxLinesPerParcel ? [] : [lines.slice(index, index + maxLinesPerParcel)],
  )
}

function makeParcel(order: Order, { storeId, deliveryId, sentAt = now() }: SubOrder, lines: OrderLine[]): Parcel {
  const { stationId } = order
  const lineIds = lines.map(({ id }) => id)
  const leavesTogether = (other: Parcel) =>
    other.stationId === stationId && other.storeId === storeId && other.sentAt === sentAt
  const sharedParcel = stationId && parcels.find(leavesTogether)
  if (sharedParcel) return { ...sharedParcel, orderCode: order.code, lineIds }
  const code = randomBytes(8).toString('hex')
  const isByRider = deliveryId === deliveryMethodIds.byRider
  const ride = (storeById(storeId)?.delivery?.minutes ?? 35) * minute
  return {
    code,
    orderCode: order.code,
    storeId,
    lineIds,
    sentAt,
    arrivesAt: sentAt + (isByRider ? ride : seededInteger(44, 60, code) * hour),
    carrier: isByRider ? '美团配送' : seededPick(['极速达快递', '青鸟速运', '邮政快递'], code),
    waybill: `${seededInteger(10 ** 12, 10 ** 13 - 1, code, 'waybill')}`,
    courier: { name: seededPick(courierNames, code), mobile: `138${seededInteger(10_000_000, 99_999_999, code)}` },
    isByRider,
    stationId,
  }
}

/**
 * Returns the parcels of an order, and creates them if they are missing. Goods and services that the buyer gets in a
 * store need no parcel.
 */
export function parcelsOf(order: Order): Parcel[] {
  const existing = parcels.filter(({ orderCode }) => orderCode === order.code)
  const isUnpacked = ({ sentAt, deliveryId, storeId }: SubOrder) =>
    sentAt && deliveryId !== deliveryMethodIds.inStore && !existing.some((parcel) => parcel.storeId === storeId)
  const packed = order.parts
    .filter(isUnpacked)
    .flatMap((subOrder) => divideIntoParcels(order, subOrder).map((lines) => makeParcel(order, subOrder, lines)))
  parcels.push(...packed)
  const all = [...existing, ...packed]
  for (const parcel of all) {
    const { pickupPoint, receivedAt, collectedAt } = findSubOrder(order, parcel.storeId)
    // If the buyer has received the goods, the parcel is marked as arrived, too.
    const receivedTime = (pickupPoint ? collectedAt : receivedAt) ?? order.doneAt
    if (receivedTime && !hasParcelArrived(parcel)) markParcelAsArrived(parcel, receivedTime)
  }
  return all
}

export const parcelByCode = (code: unknown) => parcels.find((parcel) => parcel.code === code)
/**
 * Whether the parcel has arrived. If it was sent to a captain's pickup station, the captain has to confirm the arrival.
 */
export const hasParcelArrived = ({ arrivesAt, receivedAt, stationId }: Parcel) =>
  arrivesAt <= now() && (!!receivedAt || !stationId || !stationById(stationId)?.memberId)

export function markParcelAsArrived({ code, receivedAt }: Parcel, time = now()) {
  if (receivedAt) return
  for (const parcel of parcels.filter((other) => other.code === code))
    Object.assign(parcel, { arrivesAt: Math.min(parcel.arrivesAt, time), receivedAt: time })
}

export const markAllParcelsAsArrived = (order: Order) =>
  parcelsOf(order).forEach((parcel) => markParcelAsArrived(parcel))

const cityNameInAddress = (address: string) =>
  regions.find(({ level, name }) => level === 2 && address.includes(name))?.name ?? '收货地'

/**
 * Returns all events on a parcel's way, each with its time, a state and a text. The time is a number from 0 (shipment)
 * to 1 (arrival).
 */
function plannedParcelEventsOf(parcel: Parcel, order: Order): [number, string, string][] {
  const { carrier, courier, storeId, isByRider } = parcel
  const { pickupPoint } = findSubOrder(order, storeId)
  const contact = `${courier.name}，电话 ${courier.mobile}`
  if (isByRider) {
    return [
      [0, '已出库', '商品已打包完成，等待骑手取货'],
      [0.1, '配送中', `骑手已取货，正在为您配送：${contact}`],
      [1, '已签收', '商品已送达，感谢您的光临'],
    ]
  }
  const [from, to] = [
    storeById(storeId)!.place.city.name,
    cityNameInAddress(pickupPoint?.address ?? order.receiver.address),
  ]
  return [
    [0, '已发货', '商家已发货，等待快递员揽收'],
    [0.08, '已揽收', `【${from}】${carrier}已揽收`],
    [0.2, '运输中', `【${from}】快件已到达${from}转运中心`],
    [0.3, '运输中', `【${from}】快件已离开${from}转运中心，发往${to}转运中心`],
    [0.75, '运输中', `【${to}】快件已到达${to}转运中心`],
    [0.9, '派送中', `【${to}】快递员正在派送：${contact}`],
    [1, '已签收', `【${to}】快件已签收，签收人：${pickupPoint ? '自提点' : '本人'}`],
  ]
}

/**
 * Returns what has happened to a parcel so far, latest first. The shipment is always included, since the sandbox's
 * clock may have been set back.
 */
export const parcelEventsOf = (parcel: Parcel, order: Order) =>
  plannedParcelEventsOf(parcel, order)
    .map(([progress, state, text]) => ({
      state,
      text,
      time: parcel.sentAt + progress * (parcel.arrivesAt - parcel.sentAt),
    }))
    .filter(
      ({ time }, index, { length }) => !index || (time <= now() && (index < length - 1 || hasParcelArrived(parcel))),
    )
    .toReversed()

/**
 * Returns the destination and the present position of the rider. `undefined` if no rider is on the way, or if the
 * address has no coordinates.
 */
export function riderAndDestinationOf({ isByRider, storeId, sentAt, arrivesAt }: Parcel, { receiver }: Order) {
  const { latitude, longitude } = receiver
  if (!isByRider || arrivesAt <= now() || !latitude || !longitude) return undefined
  const shop = storeById(storeId)!
  const [column, row] = toGridPosition(shop.latitude, shop.longitude)
  const [toColumn, toRow] = toGridPosition(latitude, longitude)
  const [across, along] = [toColumn - column, toRow - row]
  const distance = (Math.max(0, now() - sentAt) / (arrivesAt - sentAt)) * (Math.abs(across) + Math.abs(along))
  const first = Math.min(distance, Math.abs(across))
  const [lat, lng] = fromGridPosition(column + Math.sign(across) * first, row + Math.sign(along) * (distance - first))
  return { rider: { lat, lng }, destination: { lat: latitude, lng: longitude } }
}
