import { randomInt } from 'node:crypto'
import { total } from '../../checkout/cents'
import { table } from '../tools/table'
import { finishOrder, orderStatus, type Order, type OrderLine } from './orders'
import { hasArrived, parcelsOf } from './parcels'
import { casesOf, isReturnOpen, returnStatus, sentNum, type ReturnCase } from './return-cases'

/** What the member shows to get these goods, in a store or at a station. */
export interface PickupCode {
  code: string
  orderCode: string
  lineIds: number[]
}

export const pickupCodes = table<PickupCode>('pickup-codes', () => [], { isKept: true })

/** Goods that wait for the member instead of being brought. */
export const isCollected = ({ status, shippedAt, stationId }: Order) =>
  status === orderStatus.toReceive && (!shippedAt || !!stationId)

/** By luck, so that nobody gets goods by trying. */
const newCode = () => Array.from({ length: 16 }, () => randomInt(10)).join('')

/** They are made as soon as somebody looks for them: one for all that is at a station, else one for each kind of goods. */
export function pickupCodesOf(order: Order): PickupCode[] {
  const known = pickupCodes.filter(({ orderCode }) => orderCode === order.code)
  if (known.length || !isCollected(order)) return known
  const lineIds = order.lines.map(({ id }) => id)
  const pieces = order.stationId ? [lineIds] : lineIds.map((id) => [id])
  const made = pieces.map((ids) => ({ code: newCode(), orderCode: order.code, lineIds: ids }))
  pickupCodes.push(...made)
  return made
}

/** Where the pieces of a line are that a station hands out: whoever counts them counts here. */
export function piecesOf(order: Order, line: OrderLine) {
  const count = (isWanted: (one: ReturnCase) => boolean) =>
    total(
      casesOf(order)
        .filter(isWanted)
        .flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === line.id))
        .map(({ num }) => num),
    )
  const isRefunded = ({ status }: ReturnCase) => status === returnStatus.refunded
  const [refunding, refunded] = [count(isReturnOpen), count(isRefunded)]
  const neverSent = line.num - sentNum(order, line)
  const handedOut = Math.max(line.handedOut ?? 0, order.doneAt ? line.num - refunding - refunded : 0)
  // Who returns something gives back first what they were given.
  const gone = neverSent + Math.max(handedOut, refunding + refunded - neverSent)
  const left = isCollected(order) ? Math.max(0, line.num - gone) : 0
  const isHere = parcelsOf(order).some((parcel) => parcel.lineIds.includes(line.id) && hasArrived(parcel))
  return { here: isHere ? left : 0, onTheWay: isHere ? 0 : left, handedOut, refunding, refunded }
}

/** The order is done with its last piece, unless an after-sale has still to say whether that was it. */
export function finishPickup(order: Order) {
  if (!order.stationId || !isCollected(order) || order.isAfterSale) return
  const isLeft = ({ here, onTheWay }: ReturnType<typeof piecesOf>) => here + onTheWay > 0
  if (!order.lines.some((line) => isLeft(piecesOf(order, line)))) finishOrder(order)
}

export function handOut(order: Order, pieces: { line: OrderLine; num: number }[]) {
  for (const { line, num } of pieces) line.handedOut = (line.handedOut ?? 0) + num
  finishPickup(order)
}
