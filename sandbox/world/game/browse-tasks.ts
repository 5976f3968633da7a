import { now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** Looking around the shop is a task of each game. */
export const browseTasks = [
  // On the home page: 1. On a marketing page: 2, and which one. Then for how many seconds.
  { key: 'chickenGameConfig', type: 1, setting: '1,,10', goods: 'siliao', action: 'liulan_shop' },
  { key: 'waterGameConfig', type: 2, setting: '2,201,10', goods: 'shuidi', action: 'liulan_watershop' },
] as const
type BrowseTask = (typeof browseTasks)[number]

export const browseReward = { amount: 20, perDay: 3 }

/** The looks around that have begun. */
const begun = table<{ memberId: number; type: number; at: number }>('browse-tasks', () => [])

export function beginBrowsing(memberId: number, { type }: BrowseTask) {
  dropRows(begun, (row) => row.memberId === memberId && row.type === type)
  begun.push({ memberId, type, at: now() })
}

/** Whether it has lasted long enough. Each look counts once. The app asks a second before its end. */
export function endBrowsing(memberId: number, { type, setting }: BrowseTask) {
  const seconds = Number(setting.split(',')[2]) - 1
  const look = begun.find((row) => row.memberId === memberId && row.type === type)
  if (!look || now() - look.at < seconds * 1000) return false
  dropRows(begun, (row) => row === look)
  return true
}
