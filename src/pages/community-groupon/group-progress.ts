import { captainGroupStatuses, captainGroupTargets } from '@/api/codes/neighbours'
import type { GroupInfo } from '@/api/groupon'

/**
 * Converts a number to whole hundredths, since decimals can't be subtracted exactly: 0.4 - 0.1 gives
 * 0.30000000000000004.
 */
const toHundredths = (value: unknown) => Math.round(Number(value) * 100)

/**
 * Returns the text and the percentage for the progress of a captain's group. A group without a target has no
 * percentage, and no text unless it has failed.
 */
export function captainGroupProgress(group: GroupInfo): { text: string; percentage?: number } {
  const { status = 0, satisfyType: type, satisfyAmount, satisfyNumber, orderAmount, orderNumber } = group
  const [targetValue, reached, unit] =
    type === captainGroupTargets.amount
      ? [satisfyAmount, orderAmount, '元']
      : [type === captainGroupTargets.orders ? satisfyNumber : null, orderNumber, '单']
  const end = status === captainGroupStatuses.failed ? '活动已结束' : ''
  if (targetValue == null) return { text: end }

  const target = toHundredths(targetValue)
  const shownProgress = Math.min(target, toHundredths(reached ?? 0))
  // Shows a successful group as complete even if it is below its target. Orders may have been refunded later, or the
  // retailer may have accepted the group below its target.
  if (status === captainGroupStatuses.succeeded && shownProgress < target)
    return { text: '团购成功！', percentage: 100 }
  const percentage = target ? (100 * shownProgress) / target : 100
  const formatFigure = (amount: number) =>
    (type === captainGroupTargets.amount ? (amount / 100).toFixed(2) : amount / 100) + unit
  const remainingText = ['，还差' + formatFigure(target - shownProgress), '，团购成功！'][status] ?? ''
  return {
    text:
      end ||
      `已拼${status === captainGroupStatuses.succeeded ? '满' : ''}${formatFigure(shownProgress)}${remainingText}`,
    percentage,
  }
}
