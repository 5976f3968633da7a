import { randomInt } from 'node:crypto'
import { table } from '../tools/table'
import { orderStatus, type Order } from './orders'
import { parcelsOf } from './parcels'

/** What the member shows to get these goods, in a store or at a station. */
export interface PickupCode {
  code: string
  orderCode: string
  lineIds: number[]
}

export const pickupCodes = table<PickupCode>('pickup-codes', () => [], { isKept: true })

const neighbourhood = 17

/** Goods that wait for the member instead of being brought. */
export const isCollected = ({ status, shippedAt, source }: Order) =>
  status === orderStatus.toReceive && (!shippedAt || source === neighbourhood)

/** They are made as soon as somebody looks for them: one for each parcel, or for each kind of goods. */
export function pickupCodesOf(order: Order): PickupCode[] {
  const known = pickupCodes.filter(({ orderCode }) => orderCode === order.code)
  if (known.length || !isCollected(order)) return known
  const parcels = parcelsOf(order).map(({ lineIds }) => lineIds)
  const pieces = parcels.length ? parcels : order.lines.map(({ id }) => [id])
  const made = pieces.map((lineIds) => ({ code: `${randomInt(10 ** 11, 10 ** 12)}`, orderCode: order.code, lineIds }))
  pickupCodes.push(...made)
  return made
}
