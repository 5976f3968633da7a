import { now, startOfDay } from '../tools/clock'
import { total } from '../tools/money'
import { nextId, table } from '../tools/table'

/** Feed in grams, eggs and points come from the chicken; drops in grams and fruits from the orchard. */
export type GameGoods = 'siliao' | 'jidan' | 'jifen' | 'shuidi' | 'guoshi'

/** Whatever a player gains or spends is a line with its reason. Counts, tasks, logs and rankings are read from these. */
export interface GameLine {
  id: number
  memberId: number
  goods: GameGoods
  /** What it came from, as the app names it. */
  action: string
  amount: number
  text: string
  /** Which bubble, or which other player's member. */
  about?: number
  at: number
}

export const gameLines = table<GameLine>('game-lines', () => [])

export function bookGame(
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
