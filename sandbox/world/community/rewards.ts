import { givePoints } from '../member/accounts'
import { table } from '../tools/table'

const rewards = table<{ memberId: number; deed: string }>('community-rewards', () => [])

/** Answers the points won. Who likes, takes it back and likes again wins nothing more. */
export function rewardOnce(memberId: number, deed: string, points: number, reason: string) {
  if (rewards.some((reward) => reward.memberId === memberId && reward.deed === deed)) return 0
  rewards.push({ memberId, deed })
  givePoints(memberId, points, reason)
  return points
}
