import type { CaptainInfo } from '@/api/captain'
import { HermesType } from '@/api/codes/promotion'
import type { GroupInfo, HermesInfo } from '@/api/groupon'
import type { Id } from '@/api/types'
import { countdownTime } from '@/utils/countdown-time'
import type { PosterOptions } from '@/utils/poster-options'
import { hasId } from '@/utils/same-id'
import { serverNow } from '@/utils/server-clock'
import { formatTime, serverTime } from '@/utils/server-time'

/** An activity that names no stations is open to all. */
export function isOwnStationLeftOut({ selfStation }: CaptainInfo, stationIds?: Id[]) {
  if (!selfStation?.isAvailable || !stationIds?.length) return false
  return !hasId(stationIds, selfStation.orgId)
}

/** Captains may open a group where all goods go out together, from a target on. */
export const canOpenGroup = ({ orderDistribution, distributionRuleSwitch }: HermesInfo, captain?: CaptainInfo | null) =>
  !!captain?.isAvailable && !orderDistribution && !!distributionRuleSwitch

/** What the sharer earns. */
export const shareTitleOf = (subType?: number) =>
  subType === HermesType.communityPickup
    ? '分享给好友并成功下单购买，提供自提服务，\n可得自提点佣金和团长佣金~'
    : '分享给好友并成功下单购买，可得团长佣金~'

/** A delivery that hasn't begun tells its start, everything else the time that is left at this moment. */
export function posterOf(shared: Pick<HermesInfo, 'startTime'> | GroupInfo): PosterOptions {
  const { title, subType, subTypeStr, endTimeLong } = shared as HermesInfo
  const options = { title, tag: subTypeStr }
  const startTime = 'startTime' in shared ? shared.startTime : undefined
  if (subType !== HermesType.communityPickup && startTime && serverTime(startTime) > serverNow())
    return { ...options, groupStartTime: `${formatTime(startTime, 'MM月DD日 HH:mm')} 开团` }
  const left = endTimeLong - serverNow()
  const { d, h, m, s } = countdownTime(Math.max(left, 0), true)
  return { ...options, groupEndTime: left > 0 ? [d.padStart(2, '0'), h, m, s] : [0, 0, 0, 0] }
}
