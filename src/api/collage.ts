import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { getList, getRecord } from './requests'
import type { collageRoles, collageStatuses } from './codes/promotion'
import type { CodeOf, Id, Paging } from './types'

export interface CollageMember {
  type: CodeOf<typeof collageRoles>
  userId: Id
  headPicUrl?: string
}

/** A group of buyers, who get a lower price if enough of them join in time. */
export interface CollageGroup {
  code: string
  /** Code of the member's own order in this group. */
  orderCode?: string
  hermesId: Id
  /** State of the group. 0 or missing while the service is still creating the group. */
  status: CodeOf<typeof collageStatuses>
  /** Name of the status, which the list of orders and an order's page show. */
  statusStr?: string
  /** Time at which the group closes. May be missing if `expiredTimeMillisecond` is set. */
  expiredTime?: string | number
  /** Time at which the group closes, in ms. */
  expiredTimeMillisecond?: number
  /** Number of members that the group needs, including its founder. */
  targetMembers: number
  /** Number of members so far, including the founder. */
  currentMembers: number
  /**
   * Members in the order in which they joined. While the group is forming, a user who isn't among them is asked to
   * join.
   */
  memberInfo?: CollageMember[]
}

/** A group purchase that others can still join. */
export interface CollageOpenGroup {
  code: string
  hermesId?: Id
  /** Whether the member is in the group. */
  joinGroup?: boolean | number
  /** Picture of the member who has founded the group. */
  headPicUrl?: string
  founderNickname?: string
  /** Members of the group, except its founder. */
  joinGroupMembers?: { headPicUrl?: string; userNickname?: string }[]
  targetMembers: number
  currentMembers: number
  expiredTime?: string
}

export interface CollageMessage {
  headPicUrl?: string
  userNickname?: string
  type: CodeOf<typeof collageRoles>
}

/** Sets a missing `expiredTime` to the time in `expiredTimeMillisecond`, since some services send only that field. */
function withExpiryTimes<Reply extends { data: CollageGroup[] }>(response: Reply) {
  for (const group of response.data) group.expiredTime ??= group.expiredTimeMillisecond
  return response
}

/**
 * Returns groups by their codes, or the group of a new order by its `orderCode`, since the group's code may not be
 * known yet.
 */
export const getCollageInfo = (data: { codes: string | string[]; orderCode?: string }) =>
  getList<CollageGroup>('/hermes-web/frontapi/collage/info/get', data).then(withExpiryTimes)
/**
 * Returns the members who have just founded or joined a group of the promotion. The app repeats this request and
 * `getCollageCanJoinList` while the product's page is visible.
 */
export const getCollageMessageList = (data: { skuId: Id; hermesId: Id }) =>
  getList<CollageMessage>('/hermes-web/frontapi/collage/message/list', data)
/**
 * Returns the open groups of the promotion. `skuId` is the variant that the product's page shows. The service must not
 * filter by it, since a group can be joined with any variant.
 */
export const getCollageCanJoinList = (data: Paging & { skuId: Id; hermesId: Id }) =>
  getList<CollageOpenGroup>('/hermes-web/frontapi/collage/canjoin/list', data)

/** Product that a group buys together. */
export interface CollageGoods {
  /** Id of the product. */
  parentId: Id
  /**
   * Id of the variant that the member has bought in the group. If the member hasn't joined: the variant that the
   * founder has bought.
   */
  storeMpId: Id
  chineseName?: string
  mainPicture?: string
  /** Price in the group, not the ordinary price. */
  basePrice: number
  /** Number of pieces that all groups of this promotion have bought so far. */
  num?: number
  targetMembers: number
}

export interface CollageMpItem {
  mpId: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
  hermesPrice: number
  /** Number of pieces that all groups of this promotion have bought so far. */
  storeSold?: number
}

export type OwnCollageGroup = CollageGroup & Omit<CollageMpItem, 'storeSold'>

export const getCollageProduct = (data: { code: string }) =>
  getRecord<CollageGoods>('/hermes-web/frontapi/collage/mp/code', data)
export const getAllCollageGoods = () =>
  getList<CollageMpItem>('/hermes-web/frontapi/collage/mp/list', { activityPlatform })
/** Returns the groups with this status that the member has joined or founded. */
export const getOwnCollageGroups = (data: Paging & Pick<CollageGroup, 'status'>) =>
  getList<OwnCollageGroup>('/hermes-web/frontapi/collage/user/get', data).then(withExpiryTimes)
