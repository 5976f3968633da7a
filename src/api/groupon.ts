import { getList, getRecord, postRecord } from './ask'
import type { groupStatuses, groupTargets } from './codes/neighbours'
import type { MpPriceStock } from './price'
import type { CodeOf, Id, Paging } from './types'

/** A community group-buying activity. */
export interface HermesInfo {
  /** Elsewhere its `hermesId`. */
  id: Id
  title?: string
  /** A `HermesType`: picked up at a station, or delivered. */
  subType: number
  subTypeStr?: string
  startTime?: string
  endTime?: string
  /** The same in ms. */
  endTimeLong: number
  /** The server's clock: in lists, and in the detail record. */
  nowDate?: string
  currentTime?: string
  /** When the goods come: in lists, and in the detail record. */
  startDeliveryOrPickUpTime?: string
  endDeliveryOrPickUpTime?: string
  startTakeOrDeliverTime?: string
  endTakeOrDeliverTime?: string
  /** 0: all goods go out together once the activity is over. Else each order does. */
  orderDistribution?: number
  /** 1: only if `distributionValue` is reached: by all orders of a captain's group, or in yuan by each that goes out by itself. */
  distributionRuleSwitch?: number
  distributionRule?: CodeOf<typeof groupTargets>
  distributionValue?: number
  mpInfoList?: (Partial<MpPriceStock> & { id: Id; picUrl?: string })[]
  /** The `orgId` of each station that takes part; without any all do. */
  stationIds?: Id[]
}

/** A captain's group of one activity. At its end the service decides, and pays back what a failed one has taken. */
export interface GroupInfo {
  id: Id
  hermesId: Id
  /** Orders that count for the group bring it as their `hermesOrderCode`. */
  groupCode?: string
  title?: string
  subType: number
  subTypeStr?: string
  status?: CodeOf<typeof groupStatuses>
  satisfyType?: CodeOf<typeof groupTargets>
  /** The target, in yuan or in orders. */
  satisfyAmount?: number | null
  satisfyNumber?: number | null
  /** What it has reached so far. */
  orderAmount: number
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
  /** The activity is over. */
  expire: boolean
  captainName?: string
  captainHeadPicUrl?: string
  /** The station that the member has chosen, if the goods can be picked up there. */
  selfStationId?: Id
  selfStationName?: string
  logo?: string
  detailAddress?: string
  /** In metres. */
  distance?: number
}

/** A promotion of community group buying. */
export const infoGet = (data: { hermesId: Id }) =>
  getRecord<HermesInfo>('/hermes-web/frontapi/communitygroupon/info/get', data)
/** The groups that the member leads. */
export const getGroupInfoList = (data: Paging & { status: CodeOf<typeof groupStatuses> }) =>
  getList<GroupInfo>('/hermes-web/frontapi/communitygroupongroup/group/info/list', data)
/** What an invitation says, seen from where the phone is. */
export const getGroupShare = (data: { hermesId?: Id; groupCode?: string; lat?: number; lng?: number }) =>
  postRecord<GroupShareInfo>('/hermes-web/frontapi/communitygroupongroup/group/share/get', data)
/** `id` is the group's, here and for its orders. */
export const getGroupOrderGet = (data: { id: Id }) =>
  getRecord<GroupInfo>('/hermes-web/frontapi/communitygroupongroup/group/info/get', data)
export const getGroupOrderList = (data: Paging & { id: Id }) =>
  getList<GroupOrderInfo>('/hermes-web/frontapi/communitygroupongroup/group/order/list', data)
