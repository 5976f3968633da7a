import { randomBytes } from 'node:crypto'
import { table } from '../tools/table'

export interface Share {
  code: string
  /** The kind of thing: 2 a product, 18 an invitation, … */
  bizType: number
  /** Its id, or a record as JSON text. */
  bizValue: string
  memberId?: number
}

export const shares = table<Share>('shares', () => [], { isKept: true })

/** The same thing shared again by the same member keeps its code. */
export function shareOf(bizType: number, bizValue: string, memberId?: number) {
  const same = shares.find(
    (share) => share.bizType === bizType && share.bizValue === bizValue && share.memberId === memberId,
  )
  if (same) return same
  const share = { code: randomBytes(5).toString('hex'), bizType, bizValue, memberId }
  shares.push(share)
  return share
}
