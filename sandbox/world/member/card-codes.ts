import { randomInt } from 'node:crypto'
import { now } from '../tools/clock'

/** A card that can change hands: whoever types in its password has it from then on. */
export interface CardCode {
  code: string
  /** Only the buyer is shown it. */
  password: string
  /** Nobody's yet. Not `memberId`: the buyer's list still shows it when the holder's account is closed. */
  holderId?: number
  boundAt?: number
  createdAt: number
  endTime?: number
  /** The order that it was bought with. */
  orderCode?: string
}

/** Neither 0 and O nor 1 and I. */
const letters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const many = (count: number, sign: () => string | number) => Array.from({ length: count }, sign).join('')

export const newCardCode = () => ({
  code: `60${many(14, () => randomInt(10))}`,
  password: many(16, () => letters[randomInt(letters.length)]),
  createdAt: now(),
})

/** Of the demo member's own cards. */
export const heldSince = (boundAt: number) => ({ holderId: 10001, createdAt: boundAt, boundAt })

export const isCardOver = ({ endTime = Infinity }: Pick<CardCode, 'endTime'>) => endTime <= now()
