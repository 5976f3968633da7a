import { captainStatus } from '@/api/codes/neighbours'
import { orderStatus, orders, type Order } from '../order/orders'
import type { Station } from '../position/stations'
import { now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { demoCaptainId, demoCaptainStation } from './demo-captain'
import { memberById } from './members'

/** Member who leads neighbours' purchases, or has applied to do so. */
export interface Captain {
  id: number
  memberId: number
  name: string
  status: (typeof captainStatus)[keyof typeof captainStatus]
  /** Reason why the staff has refused the application. */
  remark?: string
  /**
   * Captain's own pickup station, which may have changes that the staff has yet to approve. The record is kept after
   * the station has closed, so that no new station gets its id.
   */
  station?: Station & { closedAt?: number }
  /** Station that neighbours use, without changes that the staff has yet to approve. */
  openStation?: Station
  /** Captain's name and station from before the change that is under review. */
  earlier?: Pick<Captain, 'name' | 'station'>
  /** Whether the captain wants to stop. This takes effect once there are no open orders. */
  isLeaving?: boolean
  /** Whether the captain wants to close the station. This takes effect once there are no open orders. */
  isClosing?: boolean
  leftAt?: number
}

export { captainStatus }

export const captains = table<Captain>('captains', () => [
  {
    id: 1,
    memberId: demoCaptainId,
    name: '阿远',
    status: captainStatus.approved,
    station: { ...demoCaptainStation },
    openStation: { ...demoCaptainStation },
  },
])

/**
 * Whether the order is unfinished and concerns the captain: it earns the captain commission or is picked up at the
 * captain's station.
 */
const isOpenOrderOf = ({ memberId, openStation }: Captain, { status, earnings, stationId }: Order) =>
  status !== orderStatus.done &&
  status !== orderStatus.cancelled &&
  ((!!openStation && stationId === openStation.id) ||
    !!earnings?.some((one) => one.account === 'captain' && one.memberId === memberId))
export const hasOpenOrders = (captain: Captain) => orders.some((order) => isOpenOrderOf(captain, order))

/**
 * Returns all captains who haven't left. Before that, fulfils captains' requests to leave or to close their station, if
 * the captain has no open orders.
 */
export function currentCaptains() {
  for (const captain of captains) {
    if (captain.leftAt || !(captain.isLeaving || captain.isClosing) || hasOpenOrders(captain)) continue
    if (captain.isLeaving) captain.leftAt = now()
    if (captain.station) captain.station.closedAt ??= now()
    captain.openStation = undefined
    captain.isLeaving = captain.isClosing = false
  }
  return captains.filter(({ leftAt }) => !leftAt)
}
export const captainByMemberId = (memberId: unknown) =>
  currentCaptains().find((captain) => captain.memberId === Number(memberId))
/** Returns the captain's data as neighbours see them, without the change that is under review. */
export const approvedVersionOf = (captain: Captain): Captain =>
  captain.earlier
    ? { ...captain, ...captain.earlier, status: captainStatus.approved, remark: undefined, earlier: undefined }
    : captain
export const unclosedStationOf = ({ station }: Captain) => (station?.closedAt ? undefined : station)

/**
 * Whether the member is an approved captain who doesn't want to stop. A change that is under review makes no
 * difference.
 */
export function isActiveCaptain(memberId?: number) {
  const captain = captainByMemberId(memberId)
  return !!captain && approvedVersionOf(captain).status === captainStatus.approved && !captain.isLeaving
}

/** Returns the station at which a member receives parcels and hands out goods. Suspended captains have none. */
export function workingStationOf(memberId: number) {
  const captain = captainByMemberId(memberId)
  return captain?.status === captainStatus.suspended ? undefined : captain?.openStation
}

/**
 * Returns all captains' stations. `isResting` marks those that take no new orders, since they are about to close or
 * their captain is suspended.
 */
export const captainStations = () =>
  currentCaptains().flatMap(({ openStation, memberId, status, isLeaving, isClosing }): Station[] => {
    const isResting = !!isLeaving || !!isClosing || status === captainStatus.suspended
    const mobile = memberById(memberId)?.mobile
    return openStation ? [{ ...openStation, mobile, memberId, isResting }] : []
  })

/** Saves an application, or a captain's change of name or station. The staff reviews both. */
export function applyAsCaptain(memberId: number, name: string, station?: Omit<Station, 'id'>) {
  let captain = captainByMemberId(memberId)
  if (!captain) captains.push((captain = { id: nextId(captains), memberId, name, status: captainStatus.applied }))
  if (captain.status === captainStatus.approved) captain.earlier = { name: captain.name, station: captain.station }
  const nextStationId = 1 + Math.max(3000, ...captains.map(({ station }) => station?.id ?? 0))
  if (station) captain.station = { ...station, id: unclosedStationOf(captain)?.id ?? nextStationId }
  else if (captain.station) captain.station = { ...captain.station, closedAt: captain.station.closedAt ?? now() }
  Object.assign(captain, { name, status: captainStatus.applied, remark: undefined })
}

export function decideOnCaptain(captain: Captain, isApproved: boolean) {
  if (captain.status !== captainStatus.applied) return
  captain.status = isApproved ? captainStatus.approved : captainStatus.refused
  if (isApproved) Object.assign(captain, { openStation: unclosedStationOf(captain), earlier: undefined })
  captain.remark = isApproved ? undefined : '申请资料不完整，请核对姓名和自提点信息后重新提交'
}

/**
 * Takes back the change that is under review. If there is none, the captain leaves as soon as there are no open orders.
 */
export function cancelChangeOrLeave(captain: Captain) {
  if (captain.earlier) Object.assign(captain, approvedVersionOf(captain))
  else captain.isLeaving = true
}
