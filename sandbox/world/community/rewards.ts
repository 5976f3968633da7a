import { givePoints } from '../member/accounts'
import { table } from '../tools/table'

const rewards = table<{ memberId: number; deed: string }>('community-rewards', () => [])

/**
 * Gives a member points for an action and returns their number. An action that was rewarded before gives 0, such as a
 * like that was taken back and given again.
 */
export function rewardOnce(memberId: number, action: string, points: number, reason: string) {
  if (rewards.some((reward) => reward.memberId === memberId && reward.deed === action)) return 0
  rewards.push({ memberId, deed: action })
  givePoints(memberId, points, reason)
  return points
}
