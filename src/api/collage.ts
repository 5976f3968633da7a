import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import type { RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { getList, getRecord } from './ask'
import type { Id, Paging } from './types'

export interface CollageMember {
  /** 1 the one who opened the group. */
  type: number
  userId: Id
  headPicUrl?: string
}

export interface CollageGroup {
  code: string
  /** The member's own order in this group. */
  orderCode?: string
  hermesId: Id
  /** 1 forming, 2 succeeded, 3 failed. */
  status: number
  statusStr?: string
  expiredTime?: string | number
  expiredTimeMillisecond?: number
  targetMembers: number
  currentMembers: number
  memberInfo?: CollageMember[]
}

/** A group that others may still join. */
export interface CollageOpenGroup {
  code: string
  hermesId?: Id
  joinGroup?: boolean | number
  headPicUrl?: string
  founderNickname?: string
  joinGroupMembers?: { headPicUrl?: string; userNickname?: string }[]
  targetMembers: number
  currentMembers: number
  expiredTime?: string
}

export interface CollageMessage {
  headPicUrl?: string
  userNickname?: string
  /** 1 opened a group, anything else joined one. */
  type: number
}

/** Some services tell the end of a group in ms alone. */
function withEnds<Reply extends { data: CollageGroup[] }>(reply: Reply) {
  for (const group of reply.data) group.expiredTime ??= group.expiredTimeMillisecond
  return reply
}

export const getCollageInfo = (data: { codes: string | string[]; orderCode?: string }, options?: RequestOptions) =>
  getList<CollageGroup>('/hermes-web/frontapi/collage/info/get', data, options).then(withEnds)
/** Both are asked again and again. */
export const getCollageMessageList = (data: { skuId: Id; hermesId: Id }) =>
  getList<CollageMessage>('/hermes-web/frontapi/collage/message/list', data, quietly)
export const getCollageCanJoinList = (data: Paging & { skuId: Id; hermesId: Id }) =>
  getList<CollageOpenGroup>('/hermes-web/frontapi/collage/canjoin/list', data, quietly)

/** What a group buys together. */
export interface CollageGoods {
  /** The product, and its SKU. */
  parentId: Id
  storeMpId: Id
  chineseName?: string
  mainPicture?: string
  basePrice: number
  /** Sold in this way. */
  num?: number
  targetMembers: number
}

export interface CollageMpItem {
  mpId: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
  hermesPrice: number
  storeSold?: number
}

export type OwnCollageGroup = CollageGroup & Omit<CollageMpItem, 'storeSold'>

export const getCollageGoods = (data: { code: string }) =>
  getRecord<CollageGoods>('/hermes-web/frontapi/collage/mp/code', data)
export const getCollageMpList = () =>
  getList<CollageMpItem>('/hermes-web/frontapi/collage/mp/list', { activityPlatform })
/** The member's own groups. `status`: 1 forming, 2 succeeded, 3 failed. */
export const getCollageUserList = (data: Paging & { status: number | string }) =>
  getList<OwnCollageGroup>('/hermes-web/frontapi/collage/user/get', data).then(withEnds)
