import { table } from '../tools/table'

/** A look around the shop that a mini-game has rewarded. */
export interface GameVisit {
  memberId: number
  /** 1 the chicken farm, 2 the orchard. */
  game: number
  rewardedAt: number
}

export const gameVisits = table<GameVisit>('game-visits', () => [], { isKept: true })
