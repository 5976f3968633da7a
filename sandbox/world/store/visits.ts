/*
 * Keeps one row per member and store: choosing a store again drops the old row and appends a new
 * one, so the latest choice stands last.
 */
import { now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** Store that a member has chosen for scan shopping. */
interface StoreVisit {
  memberId: number
  storeId: number
  visitedAt: number
}

export const storeVisits = table<StoreVisit>('store-visits', () => [])

export function visitStore(memberId: number, storeId: number) {
  dropRows(storeVisits, (visit) => visit.memberId === memberId && visit.storeId === storeId)
  storeVisits.push({ memberId, storeId, visitedAt: now() })
}
