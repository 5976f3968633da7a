import { gameTransactionsToday } from './game-transactions'

/**
 * Rewards in grams of feed or water: for each bubble that floats over the game, for signing in, and for each meal of
 * the chicken. Only the first `mealsPaid` meals of a day are rewarded.
 */
export const dailyGameRewards = { bubble: 10, sign: 20, meal: 10, mealsPaid: 3 }

const bubbles = 9

/** Returns the numbers of the bubbles of feed or water that the member has collected today. */
export const bubblesCollectedToday = (memberId: number, action: string) =>
  gameTransactionsToday(memberId, action).flatMap(({ about }) => about ?? [])

/** Returns the number of a bubble of feed or water if the member can still collect it today, or else `undefined`. */
export function findCollectableBubble(memberId: number, action: string, number: unknown) {
  const bubble = Number(number)
  const isBubble = Number.isInteger(bubble) && bubble >= 1 && bubble <= bubbles
  return isBubble && !bubblesCollectedToday(memberId, action).includes(bubble) ? bubble : undefined
}
