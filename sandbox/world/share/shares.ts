import { randomBytes } from 'node:crypto'
import { ShareBizType } from '@/api/codes/share'
import { now } from '../tools/clock'
import { table } from '../tools/table'

export interface Share {
  code: string
  /** A `ShareBizType`. */
  bizType: number
  /** Its id, or a record as JSON text. */
  bizValue: string
  memberId?: number
  madeAt: number
  /** What it gave away has been taken back, or given to somebody else. */
  isOver?: boolean
}

export const shares = table<Share>('shares', () => [])

/** The same thing shared again by the same member keeps its code; but each giving of a coupon has its own. */
export function shareOf(bizType: number, bizValue: string, memberId?: number) {
  const same = shares.find(
    (share) => share.bizType === bizType && share.bizValue === bizValue && share.memberId === memberId,
  )
  if (same && bizType !== ShareBizType.givenCoupon) return same
  const share: Share = { code: randomBytes(16).toString('hex'), bizType, bizValue, memberId, madeAt: now() }
  shares.push(share)
  return share
}
