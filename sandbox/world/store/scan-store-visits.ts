import { now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/**
 * Store that a member has chosen for scan shopping: the member scans the goods in the store and pays for them in the
 * app.
 */
interface ScanStoreVisit {
  memberId: number
  storeId: number
  visitedAt: number
}

export const scanStoreVisits = table<ScanStoreVisit>('store-visits', () => [])

export function saveScanStoreVisit(memberId: number, storeId: number) {
  dropRows(scanStoreVisits, (visit) => visit.memberId === memberId && visit.storeId === storeId)
  scanStoreVisits.push({ memberId, storeId, visitedAt: now() })
}
