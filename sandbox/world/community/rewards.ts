import { givePoints } from '../member/accounts'
import { table } from '../tools/table'

const rewards = table<{ memberId: number; deed: string }>('community-rewards', () => [])

/**
 * Gives a member points for an action and returns the number of points. The same action is rewarded only once: a member
 * who takes back a like and likes the post again gets 0.
 */
export function rewardOnce(memberId: number, action: string, points: number, reason: string) {
  if (rewards.some((reward) => reward.memberId === memberId && reward.deed === action)) return 0
  rewards.push({ memberId, deed: action })
  givePoints(memberId, points, reason)
  return points
}
