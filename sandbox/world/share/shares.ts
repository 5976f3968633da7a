import { randomBytes } from 'node:crypto'
import { now } from '../tools/clock'
import { table } from '../tools/table'

export interface Share {
  code: string
  /** The kind of thing: 2 a product, 18 an invitation, … */
  bizType: number
  /** Its id, or a record as JSON text. */
  bizValue: string
  memberId?: number
  madeAt: number
  /** What it gave away has been taken back, or given to somebody else. */
  isOver?: boolean
}

export const shareTypes = { discountCode: 15, neighbours: 52, coupon: 54, couponHelp: 55 } as const

export const shares = table<Share>('shares', () => [])

/** The same thing shared again by the same member keeps its code; but each giving of a coupon has its own. */
export function shareOf(bizType: number, bizValue: string, memberId?: number) {
  const same = shares.find(
    (share) => share.bizType === bizType && share.bizValue === bizValue && share.memberId === memberId,
  )
  if (same && bizType !== shareTypes.coupon) return same
  const share: Share = { code: randomBytes(16).toString('hex'), bizType, bizValue, memberId, madeAt: now() }
  shares.push(share)
  return share
}
