import { day, now, timeText } from '../tools/clock'
import { total } from '../tools/money'
import { book, bookingsOf } from './accounts'
import { signInReason, signInRewards } from './past-bookings'

const dayText = (time = now()) => timeText(time).slice(0, 10)

/** The days on which the member has signed in, as "YYYY-MM-DD": each has brought points. */
export const signedDaysOf = (memberId: number) =>
  new Set(
    bookingsOf(memberId, 'points')
      .filter(({ reason }) => reason === signInReason)
      .map(({ time }) => dayText(time)),
  )

/** Up to today, or up to yesterday as long as today can still follow. */
export function daysInARow(memberId: number) {
  const signed = signedDaysOf(memberId)
  let time = signed.has(dayText()) ? now() : now() - day
  let count = 0
  for (; signed.has(dayText(time)); time -= day) count++
  return count
}

/** Answers with the points that it has brought: none for the second time on one day. */
export function signIn(memberId: number) {
  if (signedDaysOf(memberId).has(dayText())) return 0
  const rewards = signInRewards(daysInARow(memberId) + 1)
  book(...rewards.map((reward) => ({ memberId, account: 'points', move: 'earn', ...reward }) as const))
  return total(rewards.map(({ amount }) => amount))
}
