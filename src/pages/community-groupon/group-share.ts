import type { CaptainInfo } from '@/api/captain'
import { HermesType } from '@/api/codes/promotion'
import type { GroupInfo, HermesInfo } from '@/api/groupon'
import type { Id } from '@/api/types'
import { countdownTime } from '@/utils/countdown-time'
import type { PosterOptions } from '@/utils/poster-options'
import { hasId } from '@/utils/same-id'
import { serverNow } from '@/utils/server-clock'
import { formatTime, parseServerTime } from '@/utils/server-time'

/**
 * Whether the captain's own pickup station doesn't take part in a neighbours' purchase. A purchase without `stationIds`
 * is open to all stations.
 */
export function isOwnStationLeftOut({ selfStation }: CaptainInfo, stationIds?: Id[]) {
  if (!selfStation?.isAvailable || !stationIds?.length) return false
  return !hasId(stationIds, selfStation.orgId)
}

/**
 * Whether the member may open a group for a neighbours' purchase. Only captains can, and only if all orders are
 * delivered together once a target is reached.
 */
export const canOpenCaptainGroup = (
  { orderDistribution, distributionRuleSwitch }: HermesInfo,
  captain?: CaptainInfo | null,
) => !!captain?.isAvailable && !orderDistribution && !!distributionRuleSwitch

/** Returns the title of the share sheet, which says what commission the member earns by sharing. */
export const shareTitleOf = (subType?: number) =>
  subType === HermesType.communityPickup
    ? '分享给好友并成功下单购买，提供自提服务，\n可得自提点佣金和团长佣金~'
    : '分享给好友并成功下单购买，可得团长佣金~'

/**
 * Returns the texts of the poster for a neighbours' purchase or a captain's group. They say when the purchase starts,
 * or how much time is left at the moment of this call.
 */
export function posterTextsOf(shared: Pick<HermesInfo, 'startTime'> | GroupInfo): PosterOptions {
  const { title, subType, subTypeStr, endTimeLong } = shared as HermesInfo
  const options = { title, tag: subTypeStr }
  const startTime = 'startTime' in shared ? shared.startTime : undefined
  if (subType !== HermesType.communityPickup && startTime && parseServerTime(startTime) > serverNow())
    return { ...options, groupStartTime: `${formatTime(startTime, 'MM月DD日 HH:mm')} 开团` }
  const timeLeft = endTimeLong - serverNow()
  const { d, h, m, s } = countdownTime(Math.max(timeLeft, 0), true)
  return { ...options, groupEndTime: timeLeft > 0 ? [d.padStart(2, '0'), h, m, s] : [0, 0, 0, 0] }
}
