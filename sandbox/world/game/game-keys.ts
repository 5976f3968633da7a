import { randomBytes } from 'node:crypto'
import { hour, minute, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** Lifetimes of the keys by which the mini-games identify a member. These keys give no access to the shop. */
const keyLifetimes = {
  /** Lifetime of the key that the shop gives to the app. The games' server exchanges it for the `login` key. */
  entry: minute,
  /** Lifetime of the key that the games' server exchanges for the `play` key. */
  login: minute,
  /** Lifetime of the key that is sent with all requests of a player. */
  play: 2 * hour,
}

interface GameKey {
  key: string
  memberId: number
  use: keyof typeof keyLifetimes
  endsAt: number
}

const gameKeys = table<GameKey>('game-keys', () => [])

export function addGameKey(memberId: number, use: GameKey['use']) {
  dropRows(gameKeys, ({ endsAt }) => endsAt <= now())
  const key = randomBytes(24).toString('hex')
  gameKeys.push({ key, memberId, use, endsAt: now() + keyLifetimes[use] })
  return key
}

export const memberIdByGameKey = (key: unknown, use: GameKey['use']) =>
  gameKeys.find((row) => row.key === key && row.use === use && row.endsAt > now())?.memberId

/** Returns the id of the member to whom a valid key belongs, and deletes the key. */
export function consumeGameKey(key: unknown, use: GameKey['use']) {
  const memberId = memberIdByGameKey(key, use)
  dropRows(gameKeys, (row) => row.key === key && row.use === use)
  return memberId
}
