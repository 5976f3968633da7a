import { now, startOfDay } from '../tools/clock'
import { total } from '../tools/money'
import { nextId, table } from '../tools/table'

/**
 * Goods of the mini-games. `siliao`: grams of feed, `jidan`: eggs, `jifen`: points, `shuidi`: grams of water, `guoshi`:
 * fruits.
 */
export type GameGoods = 'siliao' | 'jidan' | 'jifen' | 'shuidi' | 'guoshi'

/**
 * Transaction by which a player has gained or spent goods. Balances, tasks, logs and rankings are calculated from these
 * rows.
 */
export interface GameTransaction {
  id: number
  memberId: number
  goods: GameGoods
  /** Code of the reason, as the app knows it. Example: `weiyang` is feeding the chicken. */
  action: string
  amount: number
  text: string
  /** Number of the collected bubble of feed or water, or member id of the other player. */
  about?: number
  at: number
}

export const gameTransactions = table<GameTransaction>('game-lines', () => [])

export function addGameTransaction(
  memberId: number,
  goods: GameGoods,
  amount: number,
  [action, text, about]: [action: string, text: string, about?: number],
  at = now(),
) {
  gameTransactions.push({ id: nextId(gameTransactions), memberId, goods, amount, action, text, about, at })
}

export const gameTransactionsOf = (memberId: number) => gameTransactions.filter((line) => line.memberId === memberId)

export const gameBalanceOf = (memberId: number, goods: GameGoods) =>
  total(gameTransactionsOf(memberId).map((line) => (line.goods === goods ? line.amount : 0)))

export const gameTransactionsToday = (memberId: number, action: string) =>
  gameTransactionsOf(memberId).filter((line) => line.action === action && line.at >= startOfDay())
