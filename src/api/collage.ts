import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { getList, getRecord } from './ask'
import type { collageRoles, collageStatuses } from './codes/promotion'
import type { CodeOf, Id, Paging } from './types'

export interface CollageMember {
  type: CodeOf<typeof collageRoles>
  userId: Id
  headPicUrl?: string
}

export interface CollageGroup {
  code: string
  /** The member's own order in this group. */
  orderCode?: string
  hermesId: Id
  /** 0 or nothing while the group is still being made. */
  status: CodeOf<typeof collageStatuses>
  /** What an order calls the status. */
  statusStr?: string
  /** When the group closes: the same moment twice, of which one will do. */
  expiredTime?: string | number
  expiredTimeMillisecond?: number
  /** Both with the founder. */
  targetMembers: number
  currentMembers: number
  /** In the order in which they came. Who is missing here is asked to join. */
  memberInfo?: CollageMember[]
}

/** A group that others may still join. */
export interface CollageOpenGroup {
  code: string
  hermesId?: Id
  /** The member is in it. */
  joinGroup?: boolean | number
  /** The founder's. */
  headPicUrl?: string
  founderNickname?: string
  /** The others. */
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

/** Some services tell the end of a group in ms alone. */
function withEnds<Reply extends { data: CollageGroup[] }>(reply: Reply) {
  for (const group of reply.data) group.expiredTime ??= group.expiredTimeMillisecond
  return reply
}

/** `orderCode` names the group that an order has just opened or joined: its code isn't known yet, and `codes` may be missing. */
export const getCollageInfo = (data: { codes: string | string[]; orderCode?: string }) =>
  getList<CollageGroup>('/hermes-web/frontapi/collage/info/get', data).then(withEnds)
/**
 * Returns the members who have just joined any group of the promotion. The app repeats this request and the next one as long as
 * the product's page is open.
 */
export const getCollageMessageList = (data: { skuId: Id; hermesId: Id }) =>
  getList<CollageMessage>('/hermes-web/frontapi/collage/message/list', data)
/**
 * Returns all open groups of the promotion. `skuId` is the variant that the page shows, and doesn't limit them: a group can be
 * joined with any variant.
 */
export const getCollageCanJoinList = (data: Paging & { skuId: Id; hermesId: Id }) =>
  getList<CollageOpenGroup>('/hermes-web/frontapi/collage/canjoin/list', data)

/** What a group buys together. */
export interface CollageGoods {
  /** The product, and the variant that its founder or the member has bought. */
  parentId: Id
  storeMpId: Id
  chineseName?: string
  mainPicture?: string
  /** In the group, not the ordinary one. */
  basePrice: number
  /** Pieces sold by all groups so far. */
  num?: number
  targetMembers: number
}

export interface CollageMpItem {
  mpId: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
  hermesPrice: number
  /** Pieces, by all groups so far. */
  storeSold?: number
}

export type OwnCollageGroup = CollageGroup & Omit<CollageMpItem, 'storeSold'>

export const getCollageGoods = (data: { code: string }) =>
  getRecord<CollageGoods>('/hermes-web/frontapi/collage/mp/code', data)
export const getCollageMpList = () =>
  getList<CollageMpItem>('/hermes-web/frontapi/collage/mp/list', { activityPlatform })
/** The member's own groups. */
export const getCollageUserList = (data: Paging & Pick<CollageGroup, 'status'>) =>
  getList<OwnCollageGroup>('/hermes-web/frontapi/collage/user/get', data).then(withEnds)
