import { day, now, timeText } from '../tools/clock'
import { total } from '../tools/money'
import { addTransactionsIfCovered, transactionsOf } from './accounts'
import { signInReason, signInRewards } from './demo-transactions'

const dayText = (time = now()) => timeText(time).slice(0, 10)

/** Returns the days on which the member has signed in for points, as "YYYY-MM-DD". */
export const signInDaysOf = (memberId: number) =>
  new Set(
    transactionsOf(memberId, 'points')
      .filter(({ reason }) => reason === signInReason)
      .map(({ time }) => dayText(time)),
  )

/** Returns the number of days in a row on which the member has signed in, up to today or yesterday. */
export function signInStreakOf(memberId: number) {
  const signed = signInDaysOf(memberId)
  let time = signed.has(dayText()) ? now() : now() - day
  let count = 0
  for (; signed.has(dayText(time)); time -= day) count++
  return count
}

/** Signs the member in for today and returns the points for it. A second call on the same day returns 0. */
export function collectSignInPoints(memberId: number) {
  if (signInDaysOf(memberId).has(dayText())) return 0
  const rewards = signInRewards(signInStreakOf(memberId) + 1)
  addTransactionsIfCovered(
    ...rewards.map((reward) => ({ memberId, account: 'points', move: 'earn', ...reward }) as const),
  )
  return total(rewards.map(({ amount }) => amount))
}
