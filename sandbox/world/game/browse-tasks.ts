import { now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** Tasks of the mini-games for which players look around the shop. Each game has one. */
export const browseTasks = [
  // `setting` is the page to visit, the page's id and the time in seconds. "1,,10": 10 seconds on the home page.
  // "2,201,10": 10 seconds on the marketing page 201.
  { key: 'chickenGameConfig', type: 1, setting: '1,,10', goods: 'siliao', action: 'liulan_shop' },
  { key: 'waterGameConfig', type: 2, setting: '2,201,10', goods: 'shuidi', action: 'liulan_watershop' },
] as const
type BrowseTask = (typeof browseTasks)[number]

export const browseReward = { amount: 20, perDay: 3 }

/** Visits to the shop that players have begun for a task. */
const shopVisits = table<{ memberId: number; type: number; at: number }>('browse-tasks', () => [])

export function beginBrowseTask(memberId: number, { type }: BrowseTask) {
  dropRows(shopVisits, (row) => row.memberId === memberId && row.type === type)
  shopVisits.push({ memberId, type, at: now() })
}

/**
 * Ends a visit to the shop and returns whether it was long enough. If not, the visit goes on. One second less is
 * accepted, since the app sends its request a second early.
 */
export function finishBrowseTask(memberId: number, { type, setting }: BrowseTask) {
  const seconds = Number(setting.split(',')[2]) - 1
  const visit = shopVisits.find((row) => row.memberId === memberId && row.type === type)
  if (!visit || now() - visit.at < seconds * 1000) return false
  dropRows(shopVisits, (row) => row === visit)
  return true
}
