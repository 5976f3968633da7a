import { randomInt } from 'node:crypto'
import { now } from '../tools/clock'

/**
 * Number and password of a gift card, or of a picking card, which is exchanged for certain goods. The first member who
 * binds the card by its password owns it.
 */
export interface PrepaidCard {
  code: string
  /** Password. Once the card is sold, the password is shown to the buyer only. */
  password: string
  /**
   * Id of the member who owns the card. If missing: nobody has bound the card yet. The field isn't called `memberId`,
   * since rows with a `memberId` are deleted when the member closes the account.
   */
  holderId?: number
  boundAt?: number
  createdAt: number
  endTime?: number
  /** Code of the order with which the card was bought. */
  orderCode?: string
}

/** 0, O, 1 and I are left out, since they look alike. */
const passwordCharacters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const randomText = (count: number, randomCharacter: () => string | number) =>
  Array.from({ length: count }, randomCharacter).join('')

export const newCardNumberAndPassword = () => ({
  code: `60${randomText(14, () => randomInt(10))}`,
  password: randomText(16, () => passwordCharacters[randomInt(passwordCharacters.length)]),
  createdAt: now(),
})

/** Returns fields for a card that the demo member has owned since the time `boundAt`. */
export const ownedByDemoMemberSince = (boundAt: number) => ({ holderId: 10001, createdAt: boundAt, boundAt })

export const isCardExpired = ({ endTime = Infinity }: Pick<PrepaidCard, 'endTime'>) => endTime <= now()
