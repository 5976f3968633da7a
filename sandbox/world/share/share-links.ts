import { randomBytes } from 'node:crypto'
import { ShareBizType } from '@/api/codes/share'
import { now } from '../tools/clock'
import { table } from '../tools/table'

/** Link by which a shopper shares something, such as a product or a coupon. */
export interface ShareLink {
  code: string
  /** Type of the shared thing: one of `ShareBizType`. */
  bizType: number
  /** Id of the shared thing, or a record as JSON text. */
  bizValue: string
  memberId?: number
  madeAt: number
  /** Whether the link to a coupon is invalid: the coupon was taken back or accepted, or a newer link to it was sent. */
  isOver?: boolean
}

export const shareLinks = table<ShareLink>('shares', () => [])

/**
 * Returns the shopper's link for a thing, the same one each time. Only coupons get a new link for each attempt to give
 * them away.
 */
export function findOrAddShareLink(bizType: number, bizValue: string, memberId?: number) {
  const same = shareLinks.find(
    (share) => share.bizType === bizType && share.bizValue === bizValue && share.memberId === memberId,
  )
  if (same && bizType !== ShareBizType.givenCoupon) return same
  const share: ShareLink = { code: randomBytes(16).toString('hex'), bizType, bizValue, memberId, madeAt: now() }
  shareLinks.push(share)
  return share
}
