import { randomInt } from 'node:crypto'
import { now } from '../tools/clock'
import { totalPieces } from '../tools/money'
import { table } from '../tools/table'
import { deliveryMethodIds, needsHomeDelivery, isNeverSent, linesOfSubOrder, subOrderOfLine } from './sub-orders'
import { finishOrderIfAllReceived, orderStatus, type Order, type OrderLine } from './orders'
import { hasParcelArrived, parcelsOf } from './parcels'
import { returnCasesOf, isReturnOpen, returnStatus, pieceCountToSend, type ReturnCase } from './return-cases'

/** Code that the member shows in a store or at a pickup station to get the goods of the order lines `lineIds`. */
interface PickupCode {
  code: string
  orderCode: string
  lineIds: number[]
}

export const pickupCodes = table<PickupCode>('pickup-codes', () => [])

const isInProgress = ({ status }: Order) => status === orderStatus.toShip || status === orderStatus.toReceive

/** Returns the order lines that the buyer still has to collect. Goods on their way to a station are included. */
export const linesToCollect = (order: Order) =>
  order.lines.filter((line) => {
    const isReachable = subOrderOfLine(order, line).sentAt || isNeverSent(order, line)
    return isReachable && hasPiecesToCollect(pieceCountsOf(order, line))
  })

/** Whether the goods are sent to a station in a parcel and collected there. */
export const needsStationPickup = (order: Order, line: OrderLine) =>
  !needsHomeDelivery(order, line) &&
  !isNeverSent(order, line) &&
  subOrderOfLine(order, line).deliveryId !== deliveryMethodIds.inStore

/** Returns a random code of 16 digits, so that nobody gets goods by guessing. */
const newPickupCode = () => Array.from({ length: 16 }, () => randomInt(10)).join('')

/**
 * Returns the pickup codes of an order, and creates them if they are missing. Goods at the same station share a code.
 * All other lines have a code of their own.
 */
export function findOrCreatePickupCodes(order: Order): PickupCode[] {
  const codes = pickupCodes.filter(({ orderCode }) => orderCode === order.code)
  const pickupPlaceKeyOf = (line: OrderLine) =>
    needsStationPickup(order, line) ? subOrderOfLine(order, line).pickupPoint!.address : String(line.id)
  for (const line of linesToCollect(order)) {
    const isForSamePlace = ({ lineIds }: PickupCode) =>
      order.lines.some((other) => lineIds.includes(other.id) && pickupPlaceKeyOf(other) === pickupPlaceKeyOf(line))
    const code = codes.find(isForSamePlace)
    if (code?.lineIds.includes(line.id)) continue
    if (code) code.lineIds.push(line.id)
    else codes.push({ code: newPickupCode(), orderCode: order.code, lineIds: [line.id] })
  }
  pickupCodes.push(...codes.filter((code) => !pickupCodes.includes(code)))
  return codes
}

const hasPiecesToCollect = ({ here, onTheWay }: ReturnType<typeof pieceCountsOf>) => here + onTheWay > 0

/**
 * Returns the numbers of pieces of an order line:
 * - `here`: can be collected now
 * - `onTheWay`: can be collected later
 * - `handedOut`: were collected
 * - `refunding`: are in an open after-sale case
 * - `refunded`: were refunded
 */
export function pieceCountsOf(order: Order, line: OrderLine) {
  const countPieces = (isWanted: (one: ReturnCase) => boolean) =>
    totalPieces(
      returnCasesOf(order)
        .filter(isWanted)
        .flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === line.id)),
    )
  const isRefunded = ({ status }: ReturnCase) => status === returnStatus.refunded
  const [refunding, refunded] = [countPieces(isReturnOpen), countPieces(isRefunded)]
  const neverSent = line.num - pieceCountToSend(order, line)
  const handedOut = Math.max(line.handedOut ?? 0, order.doneAt ? line.num - refunding - refunded : 0)
  // Pieces that were both collected and returned are subtracted only once.
  const unavailable = neverSent + Math.max(handedOut, refunding + refunded - neverSent)
  const left = isInProgress(order) && !needsHomeDelivery(order, line) ? Math.max(0, line.num - unavailable) : 0
  const isHere = needsStationPickup(order, line)
    ? parcelsOf(order).some((parcel) => parcel.lineIds.includes(line.id) && hasParcelArrived(parcel))
    : isNeverSent(order, line) || !!subOrderOfLine(order, line).sentAt
  return { here: isHere ? left : 0, onTheWay: isHere ? 0 : left, handedOut, refunding, refunded }
}

/**
 * Marks a sub-order as collected when no piece is left to collect. Waits while an after-sale case is
 * open: if the return is refused, the buyer still has to collect its pieces.
 */
export function updatePickupStatus(order: Order) {
  if (!isInProgress(order) || order.isAfterSale) return
  for (const subOrder of order.parts) {
    const lines = linesOfSubOrder(order, subOrder).filter((line) => !needsHomeDelivery(order, line))
    if (lines.length && !lines.some((line) => hasPiecesToCollect(pieceCountsOf(order, line))))
      subOrder.collectedAt ??= now()
  }
  finishOrderIfAllReceived(order)
}

export function handOutPieces(order: Order, pieces: { line: OrderLine; num: number }[]) {
  for (const { line, num } of pieces) line.handedOut = (line.handedOut ?? 0) + num
  updatePickupStatus(order)
}
