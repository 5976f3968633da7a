import { withDefaults } from '@/utils/with-defaults'
import type { RequestOptions } from '@/utils/request/min-request'
import { getRecord, requireData } from './requests'
import type { CodeOf, Encrypted, Id } from './types'

/** Genders that a member can choose. `untold` means that the member prefers not to say. */
export const genders = { male: 0, female: 1, untold: 3 } as const

export interface UserProfile {
  /** Date of birth. The member can set it only once. */
  birthday?: string
  constellation?: string
  headPicUrl?: string
  nickname?: string
  /** Gender. Missing until the member has chosen one. */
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
  /** Whether the shopper and this member follow each other. */
  mutual: boolean
}

export interface FavoriteCount {
  /** Number of saved posts. */
  articleCount: number
  /**
   * Number of viewed products. Must match the number of rows that `foot` in `footprint.ts` returns on all its pages.
   */
  footStepCount: number
  productCount: number
  storeCount: number
}

export const infoGet = (options?: RequestOptions) =>
  getRecord<UserInfo>('/crm-web/frontapi/member/info/get', {}, options).then(requireData)
/** Returns the public data of a member. */
export const baseInfo = (data: { userId: Id }) =>
  getRecord<MemberBaseInfo>('/membra-web/frontapi/member/base/info/get', data)
/** Returns the masked e-mail address of the member with this mobile number. Works without a login. */
export const infoEmailLogout = (data: { mobile: Encrypted }) =>
  getRecord<{ email?: string }>('/crm-web/frontapi/member/info/email/logout/get', data)
/** Returns how many products, stores and posts the member has saved, and how many products they have viewed. */
export const favoriteCount = () =>
  getRecord<FavoriteCount>('/crm-web/frontapi/member/favorite/count/get', {}).then(
    withDefaults({ articleCount: 0, footStepCount: 0, productCount: 0, storeCount: 0 }),
  )
