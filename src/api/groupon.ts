import { getList, getRecord, postRecord } from './requests'
import type { captainGroupStatuses, captainGroupTargets } from './codes/neighbours'
import type { MpPriceStock } from './price'
import type { CodeOf, Id, Paging } from './types'

/** A neighbours' purchase. */
export interface HermesInfo {
  /** Id of the promotion. Other records call it `hermesId`. */
  id: Id
  title?: string
  /** Kind of delivery: `HermesType.communityPickup` (collected at a station) or `HermesType.communityDelivery`. */
  subType: number
  subTypeStr?: string
  startTime?: string
  endTime?: string
  /** End of the promotion in ms, the same time as `endTime`. */
  endTimeLong: number
  /** Current time of the server. Sent in lists of promotions. */
  nowDate?: string
  /** Current time of the server. Sent in the record of a single promotion. */
  currentTime?: string
  /** Start of the delivery or pickup time. Sent in lists of promotions. */
  startDeliveryOrPickUpTime?: string
  /** End of the delivery or pickup time. Sent in lists of promotions. */
  endDeliveryOrPickUpTime?: string
  /** Start of the delivery or pickup time. Sent in the record of a single promotion. */
  startTakeOrDeliverTime?: string
  /** End of the delivery or pickup time. Sent in the record of a single promotion. */
  endTakeOrDeliverTime?: string
  /**
   * Whether each order is sent by itself. 0 or missing means that all goods are sent together after the promotion has
   * ended.
   */
  orderDistribution?: number
  /**
   * 1 if goods are sent only once `distributionValue` is reached: by each order that is sent by itself, or by a
   * captain's whole group.
   */
  distributionRuleSwitch?: number
  /** Unit of `distributionValue` for a captain's group: yuan or orders. */
  distributionRule?: CodeOf<typeof captainGroupTargets>
  /** Minimum total of a captain's group, or minimum amount of an order that is sent by itself. */
  distributionValue?: number
  mpInfoList?: (Partial<MpPriceStock> & { id: Id; picUrl?: string })[]
  /**
   * The `orgId` of each pickup station that takes part. Sent in the record of a single promotion. If missing or empty
   * there, all stations take part.
   */
  stationIds?: Id[]
}

/**
 * The people who order through one captain in a neighbours' purchase. If the group misses its target, the service
 * refunds its orders.
 */
export interface GroupInfo {
  id: Id
  hermesId: Id
  /** Code of the group. An order that counts for the group is sent with this code as its `hermesOrderCode`. */
  groupCode?: string
  title?: string
  subType: number
  subTypeStr?: string
  status?: CodeOf<typeof captainGroupStatuses>
  satisfyType?: CodeOf<typeof captainGroupTargets>
  /** Target of the group in yuan, if `satisfyType` is `captainGroupTargets.amount`. */
  satisfyAmount?: number | null
  /** Target of the group in orders, if `satisfyType` is `captainGroupTargets.orders`. */
  satisfyNumber?: number | null
  /** Total of the group's orders so far, in yuan. */
  orderAmount: number
  /** Number of the group's orders so far. */
  orderNumber: number
  endTime?: string
  endTimeLong: number
}

export interface GroupOrderInfo {
  orderTimeStr?: string
  headPicUrl?: string
  nickname?: string
  orderAmount: number
}

export interface GroupShareInfo {
  subType: number
  title?: string
  /** Whether the promotion or the captain's group has ended. */
  expire: boolean
  captainName?: string
  captainHeadPicUrl?: string
  /** Id of the pickup station that the member has chosen. Missing if the goods can't be picked up there. */
  selfStationId?: Id
  selfStationName?: string
  logo?: string
  detailAddress?: string
  /** Distance from the phone to the pickup station, in metres. */
  distance?: number
}

/** Returns a neighbours' purchase. */
export const infoGet = (data: { hermesId: Id }) =>
  getRecord<HermesInfo>('/hermes-web/frontapi/communitygroupon/info/get', data)
/** Returns the groups that the member leads as a captain. */
export const getGroupInfoList = (data: Paging & { status: CodeOf<typeof captainGroupStatuses> }) =>
  getList<GroupInfo>('/hermes-web/frontapi/communitygroupongroup/group/info/list', data)
/**
 * Returns the content of an invitation to a neighbours' purchase. `groupCode` is missing if the invitation isn't to a
 * captain's group. `lat` and `lng` are the phone's position, from which the distance to the station is measured.
 */
export const getGroupShare = (data: { hermesId?: Id; groupCode?: string; lat?: number; lng?: number }) =>
  postRecord<GroupShareInfo>('/hermes-web/frontapi/communitygroupongroup/group/share/get', data)
/** Returns one of the groups that the member leads. `id` is the id of the group. */
export const getGroupOrderGet = (data: { id: Id }) =>
  getRecord<GroupInfo>('/hermes-web/frontapi/communitygroupongroup/group/info/get', data)
/** Returns the orders of a group that the member leads. `id` is the id of the group. */
export const getGroupOrderList = (data: Paging & { id: Id }) =>
  getList<GroupOrderInfo>('/hermes-web/frontapi/communitygroupongroup/group/order/list', data)
