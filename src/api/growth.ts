import { guidActivityPlatform } from '@/utils/platform'
import { orNone } from '@/utils/or-none'
import { getList, getNumber, getRecord } from './ask'
import type { changeTypes } from './codes/account'
import type { Coupon } from './coupon'
import type { CodeOf, Id, Paging } from './types'

export interface LevelInterest {
  name?: string
  picUrl?: string
  information?: string
  /** A page of the app ("/pages/my-sign/index"), or an address. */
  linkUrl?: string
}

export interface GrowthRecord {
  /** "购物奖励" */
  opeReason: string
  channelCodeStr?: string
  changeType: CodeOf<typeof changeTypes>
  /** Without a sign. */
  changeAmount: number
  createTime: string
}

interface GrowthQuery extends Paging {
  /** "YYYY-MM-DD HH:mm:ss"; null for all time. */
  createTimeStart?: string | null
  createTimeEnd?: string | null
}

/** What a level brings, by the level's `id`. */
export const levelInterests = (data: { id: Id }) =>
  getRecord<{ coupons?: Coupon[]; interests?: LevelInterest[] }>('/crm-web/frontapi/myvipcenter/interests/get', {
    platformType: guidActivityPlatform,
    ...data,
  }).then(orNone({}))
/** How many growth points the member has. */
export const growAccount = () =>
  getRecord<{ balanceAmount: number }>('/crm-web/frontapi/myvipcenter/grow/account/get').then(
    orNone({ balanceAmount: 0 }),
  )
/** How the growth points came and went: the latest first. */
export const growFlow = (data: GrowthQuery) =>
  getList<GrowthRecord>('/crm-web/frontapi/myvipcenter/grow/flow/list', data)
/** By how much they have grown in that time: less than 0 if more went than came. */
export const growTotal = (data: GrowthQuery) => getNumber('/crm-web/frontapi/myvipcenter/grow/total/get', data)
