import { randomInt } from 'node:crypto'
import { now } from '../tools/clock'
import { totalNum } from '../tools/money'
import { table } from '../tools/table'
import { deliveryIds, isBrought, isNeverSent, linesOfPart, partOfLine } from './order-parts'
import { finishWhenComplete, orderStatus, type Order, type OrderLine } from './orders'
import { hasArrived, parcelsOf } from './parcels'
import { casesOf, isReturnOpen, returnStatus, sentNum, type ReturnCase } from './return-cases'

/** What the member shows to get these goods, in a store or at a station. */
interface PickupCode {
  code: string
  orderCode: string
  lineIds: number[]
}

export const pickupCodes = table<PickupCode>('pickup-codes', () => [])

const isStanding = ({ status }: Order) => status === orderStatus.toShip || status === orderStatus.toReceive

/** What waits for the member instead of being brought, or is on its way to where it will. */
export const linesToCollect = (order: Order) =>
  order.lines.filter((line) => {
    const isReachable = partOfLine(order, line).sentAt || isNeverSent(order, line)
    return isReachable && isLeft(piecesOf(order, line))
  })

/** Comes in a parcel, to be fetched with the rest of it. */
export const isAtPoint = (order: Order, line: OrderLine) =>
  !isBrought(order, line) && !isNeverSent(order, line) && partOfLine(order, line).deliveryId !== deliveryIds.inStore

/** By luck, so that nobody gets goods by trying. */
const newCode = () => Array.from({ length: 16 }, () => randomInt(10)).join('')

/** They are made as soon as somebody looks for them: one for all that waits at one point, else one for each kind of goods. */
export function pickupCodesOf(order: Order): PickupCode[] {
  const known = pickupCodes.filter(({ orderCode }) => orderCode === order.code)
  const placeOf = (line: OrderLine) =>
    isAtPoint(order, line) ? partOfLine(order, line).pickupPoint!.address : String(line.id)
  for (const line of linesToCollect(order)) {
    const isHere = ({ lineIds }: PickupCode) =>
      order.lines.some((other) => lineIds.includes(other.id) && placeOf(other) === placeOf(line))
    const code = known.find(isHere)
    if (code?.lineIds.includes(line.id)) continue
    if (code) code.lineIds.push(line.id)
    else known.push({ code: newCode(), orderCode: order.code, lineIds: [line.id] })
  }
  pickupCodes.push(...known.filter((code) => !pickupCodes.includes(code)))
  return known
}

const isLeft = ({ here, onTheWay }: ReturnType<typeof piecesOf>) => here + onTheWay > 0

/** Where the pieces of a line are that the buyer fetches: whoever counts them counts here. */
export function piecesOf(order: Order, line: OrderLine) {
  const count = (isWanted: (one: ReturnCase) => boolean) =>
    totalNum(
      casesOf(order)
        .filter(isWanted)
        .flatMap(({ lines }) => lines.filter(({ lineId }) => lineId === line.id)),
    )
  const isRefunded = ({ status }: ReturnCase) => status === returnStatus.refunded
  const [refunding, refunded] = [count(isReturnOpen), count(isRefunded)]
  const neverSent = line.num - sentNum(order, line)
  const handedOut = Math.max(line.handedOut ?? 0, order.doneAt ? line.num - refunding - refunded : 0)
  // Who returns something gives back first what they were given.
  const gone = neverSent + Math.max(handedOut, refunding + refunded - neverSent)
  const left = isStanding(order) && !isBrought(order, line) ? Math.max(0, line.num - gone) : 0
  const isHere = isAtPoint(order, line)
    ? parcelsOf(order).some((parcel) => parcel.lineIds.includes(line.id) && hasArrived(parcel))
    : isNeverSent(order, line) || !!partOfLine(order, line).sentAt
  return { here: isHere ? left : 0, onTheWay: isHere ? 0 : left, handedOut, refunding, refunded }
}

/** A store's part is done with its last piece, unless an after-sale has still to say whether that was it. */
export function finishPickup(order: Order) {
  if (!isStanding(order) || order.isAfterSale) return
  for (const part of order.parts) {
    const own = linesOfPart(order, part).filter((line) => !isBrought(order, line))
    if (own.length && !own.some((line) => isLeft(piecesOf(order, line)))) part.collectedAt ??= now()
  }
  finishWhenComplete(order)
}

export function handOut(order: Order, pieces: { line: OrderLine; num: number }[]) {
  for (const { line, num } of pieces) line.handedOut = (line.handedOut ?? 0) + num
  finishPickup(order)
}
