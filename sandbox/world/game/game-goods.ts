import { now, startOfDay } from '../tools/clock'
import { total } from '../tools/money'
import { nextId, table } from '../tools/table'

/**
 * Goods of the mini-games. `siliao`: grams of feed, `jidan`: eggs, `jifen`: points, `shuidi`: grams of water, `guoshi`:
 * fruits.
 */
export type GameGoods = 'siliao' | 'jidan' | 'jifen' | 'shuidi' | 'guoshi'

/**
 * Booking of goods that a player has gained or spent. Balances, tasks, logs and rankings are calculated from these
 * rows.
 */
export interface GameLine {
  id: number
  memberId: number
  goods: GameGoods
  /** Code of the reason, as the app knows it. Example: `weiyang` is feeding the chicken. */
  action: string
  amount: number
  text: string
  /** Number of the collected bubble, or member id of the other player. */
  about?: number
  at: number
}

export const gameLines = table<GameLine>('game-lines', () => [])

export function addGameTransaction(
  memberId: number,
  goods: GameGoods,
  amount: number,
  [action, text, about]: [action: string, text: string, about?: number],
  at = now(),
) {
  gameLines.push({ id: nextId(gameLines), memberId, goods, amount, action, text, about, at })
}

export const gameLinesOf = (memberId: number) => gameLines.filter((line) => line.memberId === memberId)

export const gameCount = (memberId: number, goods: GameGoods) =>
  total(gameLinesOf(memberId).map((line) => (line.goods === goods ? line.amount : 0)))

export const doneToday = (memberId: number, action: string) =>
  gameLinesOf(memberId).filter((line) => line.action === action && line.at >= startOfDay())
