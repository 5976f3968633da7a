import { randomBytes } from 'node:crypto'
import { hour, minute, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** The games know a member by keys of their own, which open nothing of the shop and all end. */
const lives = {
  /** The shop gives it, and it is good for one entry. */
  entry: minute,
  /** Between the two steps of the games' login. */
  login: minute,
  /** Goes with every call of a player. */
  play: 2 * hour,
}

interface GameKey {
  key: string
  memberId: number
  use: keyof typeof lives
  endsAt: number
}

const gameKeys = table<GameKey>('game-keys', () => [])

export function giveGameKey(memberId: number, use: GameKey['use']) {
  dropRows(gameKeys, ({ endsAt }) => endsAt <= now())
  const key = randomBytes(24).toString('hex')
  gameKeys.push({ key, memberId, use, endsAt: now() + lives[use] })
  return key
}

/** Whose key it is. */
export const readGameKey = (key: unknown, use: GameKey['use']) =>
  gameKeys.find((row) => row.key === key && row.use === use && row.endsAt > now())?.memberId

/** Uses the key up. */
export function takeGameKey(key: unknown, use: GameKey['use']) {
  const memberId = readGameKey(key, use)
  dropRows(gameKeys, (row) => row.key === key && row.use === use)
  return memberId
}
