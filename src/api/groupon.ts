import { getList, getRecord, postRecord } from './ask'
import type { MpPriceStock } from './price'
import type { Id, Paging } from './types'

/** A community group-buying activity. */
export interface HermesInfo {
  id: Id
  title?: string
  /** A `HermesType`: picked up at a station, or delivered. */
  subType: number
  subTypeStr?: string
  startTime?: string
  endTime?: string
  endTimeLong: number
  /** The server's clock: in lists, and in the detail record. */
  nowDate?: string
  currentTime?: string
  /** When the goods come: in lists, and in the detail record. */
  startDeliveryOrPickUpTime?: string
  endDeliveryOrPickUpTime?: string
  startTakeOrDeliverTime?: string
  endTakeOrDeliverTime?: string
  /** 0: all goods go out together once the activity is over. */
  orderDistribution?: number
  distributionRuleSwitch?: number
  /** What `distributionValue` counts: 1 yuan, else orders. */
  distributionRule?: number
  distributionValue?: number
  mpInfoList?: (Partial<MpPriceStock> & { id: Id; picUrl?: string })[]
  stationIds?: Id[]
}

/** A captain's group of one activity. */
export interface GroupInfo {
  id: Id
  hermesId: Id
  groupCode?: string
  title?: string
  subType: number
  subTypeStr?: string
  /** 0 running, 1 succeeded, 2 failed. */
  status?: number
  /** What the target counts: 1 yuan, 2 orders. */
  satisfyType?: number
  satisfyAmount?: number | null
  satisfyNumber?: number | null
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
  /** Where the member could pick the goods up. */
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
/** The member's own groups. */
export const getGroupInfoList = (data: Paging & { status: number }) =>
  getList<GroupInfo>('/hermes-web/frontapi/communitygroupongroup/group/info/list', data)
/** What an invitation says, seen from where the phone is. */
export const getGroupShare = (data: { hermesId?: Id; groupCode?: string; lat?: number; lng?: number }) =>
  postRecord<GroupShareInfo>('/hermes-web/frontapi/communitygroupongroup/group/share/get', data)
export const getGroupOrderGet = (data: { id: Id }) =>
  getRecord<GroupInfo>('/hermes-web/frontapi/communitygroupongroup/group/info/get', data)
export const getGroupOrderList = (data: Paging & { id: Id }) =>
  getList<GroupOrderInfo>('/hermes-web/frontapi/communitygroupongroup/group/order/list', data)
