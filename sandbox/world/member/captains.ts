import { captainStatus } from '@/api/codes/neighbours'
import { orderStatus, orders, type Order } from '../order/orders'
import type { Station } from '../position/stations'
import { now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { firstCaptainId, firstStation } from './first-captain'
import { memberById } from './members'

/** Who leads the neighbours' buying groups, or has asked to. */
export interface Captain {
  id: number
  memberId: number
  name: string
  status: (typeof captainStatus)[keyof typeof captainStatus]
  /** Why the application was refused. */
  remark?: string
  /** One of their own. Its record stays when it has closed, since orders and members know its id. */
  station?: Station & { closedAt?: number }
  /** As the staff has last approved it: neighbours pick up there while a change is looked at. */
  openStation?: Station
  /** What a captain has asked to change, as it was before. */
  earlier?: Pick<Captain, 'name' | 'station'>
  /** What is given up as soon as no order is open any more. */
  isLeaving?: boolean
  isClosing?: boolean
  leftAt?: number
}

export { captainStatus }

export const captains = table<Captain>('captains', () => [
  {
    id: 1,
    memberId: firstCaptainId,
    name: '阿远',
    status: captainStatus.approved,
    station: { ...firstStation },
    openStation: { ...firstStation },
  },
])

/** Earning them commission, or waiting to be picked up from them. */
const isOpenFor = ({ memberId, openStation }: Captain, { status, earnings, stationId }: Order) =>
  status !== orderStatus.done &&
  status !== orderStatus.cancelled &&
  ((!!openStation && stationId === openStation.id) ||
    !!earnings?.some((one) => one.account === 'captain' && one.memberId === memberId))
export const hasOpenOrders = (captain: Captain) => orders.some((order) => isOpenFor(captain, order))

/** Exits wait for the last open order, so whoever asks for captains finds them done. */
export function presentCaptains() {
  for (const captain of captains) {
    if (captain.leftAt || !(captain.isLeaving || captain.isClosing) || hasOpenOrders(captain)) continue
    if (captain.isLeaving) captain.leftAt = now()
    if (captain.station) captain.station.closedAt ??= now()
    captain.openStation = undefined
    captain.isLeaving = captain.isClosing = false
  }
  return captains.filter(({ leftAt }) => !leftAt)
}
export const captainOf = (memberId: unknown) =>
  presentCaptains().find((captain) => captain.memberId === Number(memberId))
/** As the neighbours know them, also while the staff looks at a change of theirs. */
export const inForce = (captain: Captain): Captain =>
  captain.earlier
    ? { ...captain, ...captain.earlier, status: captainStatus.approved, remark: undefined, earlier: undefined }
    : captain
export const stationOf = ({ station }: Captain) => (station?.closedAt ? undefined : station)

/** Whose links bring them buyers: also while the staff looks at a change of theirs. */
export function leadsGroups(memberId?: number) {
  const captain = captainOf(memberId)
  return !!captain && inForce(captain).status === captainStatus.approved && !captain.isLeaving
}

/** Where a member takes parcels in and hands the goods out. */
export function keptStationOf(memberId: number) {
  const captain = captainOf(memberId)
  return captain?.status === captainStatus.suspended ? undefined : captain?.openStation
}

/** Where neighbours can pick up their goods beside the shops. Who is about to stop takes no new orders. */
export const captainStations = () =>
  presentCaptains().flatMap(({ openStation, memberId, status, isLeaving, isClosing }): Station[] => {
    const isResting = !!isLeaving || !!isClosing || status === captainStatus.suspended
    const mobile = memberById(memberId)?.mobile
    return openStation ? [{ ...openStation, mobile, memberId, isResting }] : []
  })

/** A first application, or one with other facts: the staff looks at it again. */
export function applyAsCaptain(memberId: number, name: string, place?: Omit<Station, 'id'>) {
  let captain = captainOf(memberId)
  if (!captain) captains.push((captain = { id: nextId(captains), memberId, name, status: captainStatus.applied }))
  if (captain.status === captainStatus.approved) captain.earlier = { name: captain.name, station: captain.station }
  const nextStation = 1 + Math.max(3000, ...captains.map(({ station }) => station?.id ?? 0))
  if (place) captain.station = { ...place, id: stationOf(captain)?.id ?? nextStation }
  else if (captain.station) captain.station = { ...captain.station, closedAt: captain.station.closedAt ?? now() }
  Object.assign(captain, { name, status: captainStatus.applied, remark: undefined })
}

export function judgeCaptain(captain: Captain, isFine: boolean) {
  if (captain.status !== captainStatus.applied) return
  captain.status = isFine ? captainStatus.approved : captainStatus.refused
  if (isFine) Object.assign(captain, { openStation: stationOf(captain), earlier: undefined })
  captain.remark = isFine ? undefined : '申请资料不完整，请核对姓名和自提点信息后重新提交'
}

/** A captain who takes a change back stays one; a first application ends like the part itself. */
export function leaveAsCaptain(captain: Captain) {
  if (captain.earlier) Object.assign(captain, inForce(captain))
  else captain.isLeaving = true
}
