import { hour, now } from './clock'
import { dropRows, table } from './table'

/**
 * Number of wrong passwords or codes. `key` names what was entered, and for whom. The number is forgotten an hour after
 * the last attempt.
 */
const failedAttempts = table<{ key: string; count: number; lastAt: number }>('tries', () => [])

export function failedAttemptCountOf(key: string) {
  dropRows(failedAttempts, ({ lastAt }) => now() - lastAt > hour)
  return failedAttempts.find((row) => row.key === key)?.count ?? 0
}

export function countFailedAttempt(key: string) {
  const count = failedAttemptCountOf(key) + 1
  forgetFailedAttempts(key)
  failedAttempts.push({ key, count, lastAt: now() })
}

export const forgetFailedAttempts = (key: string) => dropRows(failedAttempts, (row) => row.key === key)
