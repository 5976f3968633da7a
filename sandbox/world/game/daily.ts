import { doneToday } from './game-goods'

/** What a day brings besides playing, in grams. */
export const daily = { bubble: 10, sign: 20, meal: 10, mealsPaid: 3 }

const bubbles = 9

/** The bubbles that were claimed today. */
export const claimedBubbles = (memberId: number, action: string) =>
  doneToday(memberId, action).flatMap(({ about }) => about ?? [])

/** Which bubble it is, if it can still be claimed. */
export function openBubble(memberId: number, action: string, number: unknown) {
  const bubble = Number(number)
  const isBubble = Number.isInteger(bubble) && bubble >= 1 && bubble <= bubbles
  return isBubble && !claimedBubbles(memberId, action).includes(bubble) ? bubble : undefined
}
