import { withDefaults } from '@/utils/with-defaults'
import { guidActivityPlatform as activityPlatform, phonePlatformId } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { postWithRetry, sendWithRetry } from '@/utils/sending'
import { getList, getRecord, getValue, postList, postRecord, postValue } from './requests'
import type { termsTypes } from './codes/member'
import type { HermesType } from './codes/promotion'
import type { ShareBizType } from './codes/share'
import type { CodeOf, Id, Paging, Tag } from './types'

/** An agreement or a set of rules. `content` is HTML. */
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
  /** Whether this user and the member follow each other. */
  isMutual?: boolean | number
}

export interface FollowState {
  userId: Id
  /** Whether the member follows this user. */
  isFlow: boolean | number
  /** Whether this user and the member follow each other. */
  isMutual: boolean | number
}

export interface FollowCount {
  userId: Id
  /** Number of likes that this user's posts have received. */
  wasLikeNum: number
  followingNum: number
  followersNum: number
  postNum: number
  /** Number of posts that this user likes. */
  likeNum: number
  /** Number of posts that this user has saved. The app shows it only to this user. */
  collectionNum: number
}

/** Lists of people: those whom a user follows, and the user's followers. */
export const followLists = { followed: 1, followers: 2 } as const
export const areaLevels = { cities: 2 } as const
/**
 * Kinds of posters. `ownShop` shows the shop of a maker. The others invite people to become members, makers or
 * merchants.
 */
export const posterTypes = { ownShop: 1, members: 2, makers: 3, merchants: 4 } as const

/** The shared thing that a share code stands for. */
export interface ShareCodeInfo {
  bizType: CodeOf<typeof ShareBizType>
  /** Id or record of the shared thing. `ShareBizType` describes the value for each `bizType`. */
  bizValue: string
  shareCode: string
}

interface ShareReceipt {
  bizType: number
  /** The `id` that `captchasUserGet` has returned. Needed only for a coupon from a friend. */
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
  /** "是" if the member is a gold maker, for whom the app shows a badge. */
  makerFlagStr?: string
  memberLevelName?: string
}

/**
 * Returns several texts of agreements and rules. `entryTypes` are numbers from `termsTypes`. Each text needs its
 * `title`, since the app shows it.
 */
export const entryTerms = (data: { entryTypes: Id[]; terminal?: Id; platform?: Id }) =>
  getList<Terms>('/membra-web/frontapi/common/entryTerms/list', { platform: activityPlatform, terminal: 1, ...data })
export const getEntryTerms = (data: { entryType: CodeOf<typeof termsTypes> }) =>
  getRecord<Terms>('/membra-web/frontapi/common/entryTerms/get', { platform: activityPlatform, ...data }).then(
    withDefaults({}),
  )
export const locationList = (data: { areaLevel: CodeOf<typeof areaLevels> }) =>
  getRecord<{ hotCityList?: City[]; initialsAreaVOList?: { initials?: string; infoVOList?: City[] }[] }>(
    '/social-web/frontapi/common/location/list',
    data,
  ).then(withDefaults({}))
export const domainGet = () => getValue('/membra-web/frontapi/common/domain/get')
export const behaviorTrackPost = (data: object) => minRequest.post('/data-bus/userBehavior/track.do', data)

export const commonFollow = (data: Paging & { userId: Id; type: CodeOf<typeof followLists> }) =>
  getList<FollowUser>('/membra-web/frontapi/common/follow/list', data)
export const commonFollowCount = (data: { userIds: Id[] }) =>
  getList<FollowCount>('/membra-web/frontapi/common/follow/count/get', data)
/** Follows a user. Returns true if the two follow each other now. */
export const commonFollowAdd = (data: { followUserId: Id }) =>
  postWithRetry<boolean>('/membra-web/frontapi/common/follow/add', data)
export const commonFollowDelete = (data: { followUserId: Id }) =>
  postWithRetry('/membra-web/frontapi/common/follow/delete', data)
/** Returns for each user whether the member follows this user, and whether the two follow each other. */
export const commonFollowBatchList = (data: { userIds: Id[] }) =>
  getList<FollowState>('/membra-web/frontapi/common/follow/batch/is/list', data)

/**
 * Reports that the member has shared a post, and returns the points for this. The service must not give the points
 * twice, since the app may repeat the request.
 */
export const shareInfo = (data: { type: CodeOf<typeof ShareBizType>; bizValue: Id }) =>
  sendWithRetry(() =>
    getRecord<{ point?: number }>('/social-web/frontapi/common/share/info/get', {
      platformId: activityPlatform,
      ...data,
    }),
  )
/**
 * Returns a link to a page of the app. For the path "pages/product/detail" and the query "mpId=1", the link is
 * `https://host/#/pages/product/detail?mpId=1`, where `host` serves the app.
 */
export const shareUrlLink = (data: { path: string; query: string }) =>
  postValue<string>('/social-web/frontapi/weixin/generate/shareUrlLink', data)
/** Returns the urls of the posters' pictures. The app adds the QR code of the member who shares the poster. */
export const sharePoster = (data: { type: CodeOf<typeof posterTypes> }) =>
  postList<string>('/agent-web/frontapi/sharePoster/get', data)
/** Returns the shared thing that a share code stands for. */
export const shareParam = (data: { shareCode: string }) =>
  getRecord<ShareCodeInfo>('/social-web/frontapi/common/share/param/get', data).then(withDefaults({}))
/**
 * Accepts something that a friend has shared: receives a coupon from the friend, or helps the friend. For a coupon, the
 * app shows the response's `message` on success, too.
 */
export const shareReceive = (data: ShareReceipt) =>
  postWithRetry('/social-web/frontapi/common/share/receive', { platformId: phonePlatformId(), ...data })

/** Returns the name and the period of a promotion. `id` is its `hermesId`. */
export const activityInfo = (data: { id: Id; storeId?: Id; subType?: number }) =>
  getRecord<HermesActivity>('/hermes-web/frontapi/common/activity/info/get', data)
/** Returns how many pieces of a product were sold in a promotion so far. */
export const statsMpNum = (data: HermesStatsQuery) =>
  postRecord<{ num: number }>('/hermes-web/frontapi/common/stats/mp/num', data)
/** Returns the names of each store's promotions. */
export const commonStoreTagList = (data: { ids: Id[] }) =>
  getList<{ id: Id; optionTagList?: Tag[] }>('/hermes-web/frontapi/common/store/tag/list', {
    activityPlatform,
    ...data,
  })
export const presellGet = (data: object) => getValue('/hermes-web/frontapi/common/presell/get', data)
/**
 * Returns the bargain and the trial that exist for a product, but no other promotions. The `id` of each is its
 * `hermesId`.
 */
export const getSpecialInfo = (data: { mpId: Id }) =>
  getList<{ type: CodeOf<typeof HermesType>; id: Id; tagName?: string; tagDesc?: string }>(
    '/hermes-web/frontapi/common/special/info/get',
    { activityPlatform, ...data },
  )
/** Returns a list with one row: the member's level, and whether the member is a gold maker. */
export const queryMember = () => postRecord<{ listObj?: MemberInfo[] }>('/membra-web/member/queryMember', {})
