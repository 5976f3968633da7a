import { orNone } from '@/utils/or-none'
import type { RequestOptions } from '@/utils/request/min-request'
import { getRecord, orFail } from './ask'
import type { CodeOf, Encrypted, Id } from './types'

/** `untold` is the member's own choice. */
export const genders = { male: 0, female: 1, untold: 3 } as const

export interface UserProfile {
  /** Can be told once. */
  birthday?: string
  constellation?: string
  headPicUrl?: string
  nickname?: string
  /** Nothing as long as the member hasn't chosen. */
  sex?: CodeOf<typeof genders>
  signature?: string
}

export interface UserInfo extends UserProfile {
  id: Id
  mobile?: string
  [field: string]: unknown
}

export interface MemberBaseInfo {
  headPicUrl?: string
  nickName?: string
  signature?: string
  /** The shopper and this member follow each other. */
  mutual: boolean
}

/** What the member has saved, and what they have looked at. */
export interface FavoriteCount {
  /** Posts. */
  articleCount: number
  /** As many as `footprint` lists. */
  footStepCount: number
  productCount: number
  storeCount: number
}

export const infoGet = (options?: RequestOptions) =>
  getRecord<UserInfo>('/crm-web/frontapi/member/info/get', {}, options).then(orFail)
/** What everybody may know of a member. */
export const baseInfo = (data: { userId: Id }) =>
  getRecord<MemberBaseInfo>('/membra-web/frontapi/member/base/info/get', data)
/** The e-mail address of a number's member, for who isn't logged in. */
export const infoEmailLogout = (data: { mobile: Encrypted }) =>
  getRecord<{ email?: string }>('/crm-web/frontapi/member/info/email/logout/get', data)
/** How much the member keeps. */
export const favoriteCount = () =>
  getRecord<FavoriteCount>('/crm-web/frontapi/member/favorite/count/get', {}).then(
    orNone({ articleCount: 0, footStepCount: 0, productCount: 0, storeCount: 0 }),
  )
