import { equityCardReceiveTypes } from '@/api/codes/card'
import type { EquityCard } from '@/api/equity-card'
import { dashIfUnknown } from '@/utils/amounts'
import { serverNow } from '@/utils/server-clock'
import { formatTime } from '@/utils/server-time'

export const mustBeBought = ({ receiveType }: EquityCard) => receiveType === equityCardReceiveTypes.bought
/** Whether members get the equity card by spending a certain amount or by collecting a certain number of points. */
export const mustBeEarned = ({ receiveType }: EquityCard) =>
  receiveType === equityCardReceiveTypes.bySpending || receiveType === equityCardReceiveTypes.byPoints

const day = 24 * 60 * 60 * 1000
export const daysText = (ms?: number) => (ms ? `${ms / day}天` : undefined)

export const dateText = (time?: number) => time && formatTime(time, 'YYYY年MM月DD日')

/**
 * Returns the time at which an equity card expires, in ms, or `undefined` if it never expires. The service sends either
 * this time or, as a value below 1e12, how long the card is valid from now on.
 */
export function expiryTimeOf({ expirationTime, expirationTimeLong }: EquityCard) {
  const value = expirationTime || expirationTimeLong
  if (!value) return undefined
  return value < 1e12 ? serverNow() + value : value
}

/**
 * Returns the member's progress towards a card, with the figures and texts to show it. `reached` is in yuan or points,
 * depending on the card.
 */
export function cardProgressOf(card: EquityCard, reached = 0) {
  const target = card.receiveValue ?? NaN
  const missing = Math.round((target - reached) * 100) / 100
  const isReached = missing <= 0
  const unit = card.receiveType === equityCardReceiveTypes.byPoints ? '积分' : '元'
  return {
    isReached,
    percentage: isReached ? 100 : (reached / target) * 100,
    capped: dashIfUnknown(Math.min(reached, target)),
    target: dashIfUnknown(target),
    reached,
    missing: dashIfUnknown(missing),
    /** Texts before and after the missing amount, such as "还需消费" and "元". */
    textsAroundMissing: [unit === '元' ? '还需消费' : '还需', unit] as const,
  }
}
