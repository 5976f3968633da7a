import { orNone } from '@/utils/or-none'
import { guidActivityPlatform as activityPlatform, phonePlatformId } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { postAgain, sendAgain } from '@/utils/sending'
import { getList, getRecord, getValue, postList, postRecord, postValue } from './ask'
import type { termsTypes } from './codes/member'
import type { HermesType } from './codes/promotion'
import type { ShareBizType } from './codes/share'
import type { CodeOf, Id, Paging, Tag } from './types'

/** An agreement or a set of rules; `content` is HTML. */
export interface Terms {
  title?: string
  note?: string
  content?: string
}

export interface City {
  areaCode: Id
  areaName: string
}

export interface FollowUser {
  userId: Id
  nickname?: string
  headPicUrl?: string
  postNum?: number
  followersNum?: number
  /** This user and the member follow each other. */
  isMutual?: boolean | number
}

export interface FollowState {
  userId: Id
  /** The member follows this user. */
  isFlow: boolean | number
  /** And this user the member. */
  isMutual: boolean | number
}

export interface FollowCount {
  userId: Id
  /** How often others have liked this user's posts. */
  wasLikeNum: number
  followingNum: number
  followersNum: number
  postNum: number
  /** The posts that this user likes, and those that they keep. */
  likeNum: number
  collectionNum: number
}

/** Whom a user follows, or who follows them. */
export const followLists = { followed: 1, followers: 2 } as const
export const areaLevels = { cities: 2 } as const
/** Pictures of a maker's own shop, and those that invite others: to join, to become a maker or a merchant. */
export const posterTypes = { ownShop: 1, members: 2, makers: 3, merchants: 4 } as const

/** What a share code stands for. */
export interface ShareCodeInfo {
  bizType: CodeOf<typeof ShareBizType>
  /** What its `bizType` says. */
  bizValue: string
  shareCode: string
}

interface ShareReceipt {
  bizType: number
  /** For a given coupon, the `id` of `captchasUserGet`. */
  bizValue?: Id
  shareCode: string
}

export interface HermesActivity {
  tagName?: string
  tagDesc?: string
  startTime?: string
  endTime?: string
}

interface HermesStatsQuery {
  hermesId: Id
  mpId: Id
  storeId?: Id
  hermesStageId?: Id
  skuMpIdList?: Id[]
}

export interface MemberInfo {
  /** "是" for a gold maker. */
  makerFlagStr?: string
  memberLevelName?: string
}

/** `entryTypes` are those of `termsTypes`. Each text is shown under its own `title`. */
export const entryTerms = (data: { entryTypes: Id[]; terminal?: Id; platform?: Id }) =>
  getList<Terms>('/membra-web/frontapi/common/entryTerms/list', { platform: activityPlatform, terminal: 1, ...data })
export const getEntryTerms = (data: { entryType: CodeOf<typeof termsTypes> }) =>
  getRecord<Terms>('/membra-web/frontapi/common/entryTerms/get', { platform: activityPlatform, ...data }).then(
    orNone({}),
  )
export const locationList = (data: { areaLevel: CodeOf<typeof areaLevels> }) =>
  getRecord<{ hotCityList?: City[]; initialsAreaVOList?: { initials?: string; infoVOList?: City[] }[] }>(
    '/social-web/frontapi/common/location/list',
    data,
  ).then(orNone({}))
export const domainGet = () => getValue('/membra-web/frontapi/common/domain/get')
export const behaviorTrackPost = (data: object) => minRequest.post('/data-bus/userBehavior/track.do', data)

export const commonFollow = (data: Paging & { userId: Id; type: CodeOf<typeof followLists> }) =>
  getList<FollowUser>('/membra-web/frontapi/common/follow/list', data)
export const commonFollowCount = (data: { userIds: Id[] }) =>
  getList<FollowCount>('/membra-web/frontapi/common/follow/count/get', data)
/** Answers true when the two now follow each other. */
export const commonFollowAdd = (data: { followUserId: Id }) =>
  postAgain<boolean>('/membra-web/frontapi/common/follow/add', data)
export const commonFollowDelete = (data: { followUserId: Id }) =>
  postAgain('/membra-web/frontapi/common/follow/delete', data)
/** Whether the member follows these users, and they the member. */
export const commonFollowBatchList = (data: { userIds: Id[] }) =>
  getList<FollowState>('/membra-web/frontapi/common/follow/batch/is/list', data)

/** Reports a share that was made; answers the points that it earned, which come once. */
export const shareInfo = (data: { type: CodeOf<typeof ShareBizType>; bizValue: Id }) =>
  sendAgain(() =>
    getRecord<{ point?: number }>('/social-web/frontapi/common/share/info/get', {
      platformId: activityPlatform,
      ...data,
    }),
  )
/**
 * Of "pages/product/detail" and "mpId=1" the link `https://host/#/pages/product/detail?mpId=1`, where `host` shows the app. It
 * is prepared before anybody wants it.
 */
export const shareUrlLink = (data: { path: string; query: string }) =>
  postValue<string>('/social-web/frontapi/weixin/generate/shareUrlLink', data)
/** The pictures' addresses. The app draws the sharer's code on them. */
export const sharePoster = (data: { type: CodeOf<typeof posterTypes> }) =>
  postList<string>('/agent-web/frontapi/sharePoster/get', data)
/** What a share code stands for. */
export const shareParam = (data: { shareCode: string }) =>
  getRecord<ShareCodeInfo>('/social-web/frontapi/common/share/param/get', data).then(orNone({}))
/** Takes what was shared: a given coupon, where the `message` of a yes is shown, too, or a friend's help. */
export const shareReceive = (data: ShareReceipt) =>
  postAgain('/social-web/frontapi/common/share/receive', { platformId: phonePlatformId(), ...data })

/** A promotion's name and times. `id` is its `hermesId`. */
export const activityInfo = (data: { id: Id; storeId?: Id; subType?: number }) =>
  getRecord<HermesActivity>('/hermes-web/frontapi/common/activity/info/get', data)
/** How many pieces of a product its promotion has sold so far. */
export const statsMpNum = (data: HermesStatsQuery) =>
  postRecord<{ num: number }>('/hermes-web/frontapi/common/stats/mp/num', data)
/** The promotions of these stores. */
export const commonStoreTagList = (data: { ids: Id[] }) =>
  getList<{ id: Id; optionTagList?: Tag[] }>('/hermes-web/frontapi/common/store/tag/list', {
    activityPlatform,
    ...data,
  })
export const presellGet = (data: object) => getValue('/hermes-web/frontapi/common/presell/get', data)
/** Of the promotions that a product is part of, its bargain and its trial: `id` is the `hermesId`. */
export const getSpecialInfo = (data: { mpId: Id }) =>
  getList<{ type: CodeOf<typeof HermesType>; id: Id; tagName?: string; tagDesc?: string }>(
    '/hermes-web/frontapi/common/special/info/get',
    { activityPlatform, ...data },
  )
/** The member's level, and whether they are a gold maker, in one row. */
export const queryMember = () => postRecord<{ listObj?: MemberInfo[] }>('/membra-web/member/queryMember', {})
