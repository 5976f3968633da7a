import { hour, now } from './clock'
import { dropRows, table } from './table'

/**
 * Number of wrong passwords or codes. `key` names what was entered, and for whom. The number is forgotten an hour after
 * the last attempt.
 */
const tries = table<{ key: string; count: number; lastAt: number }>('tries', () => [])

export function triesOf(key: string) {
  dropRows(tries, ({ lastAt }) => now() - lastAt > hour)
  return tries.find((row) => row.key === key)?.count ?? 0
}

export function countTry(key: string) {
  const count = triesOf(key) + 1
  forgetTries(key)
  tries.push({ key, count, lastAt: now() })
}

export const forgetTries = (key: string) => dropRows(tries, (row) => row.key === key)
