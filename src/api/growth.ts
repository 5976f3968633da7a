import { guidActivityPlatform } from '@/utils/platform'
import { orNone } from '@/utils/or-none'
import { quietly } from '@/utils/request/quietly'
import { getList, getNumber, getRecord } from './ask'
import type { Coupon } from './coupon'
import type { Id, Paging } from './types'

export interface LevelInterest {
  name?: string
  picUrl?: string
  information?: string
  linkUrl?: string
}

export interface GrowthRecord {
  opeReason?: string
  channelCodeStr?: string
  /** 1 up, 2 down. */
  changeType: number
  changeAmount: number
  createTime: string
}

interface GrowthQuery extends Paging {
  /** "YYYY-MM-DD HH:mm:ss"; null for all time. */
  createTimeStart?: string | null
  createTimeEnd?: string | null
}

/** What a level brings. */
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
/** How the growth points came and went. */
export const growFlow = (data: GrowthQuery) =>
  getList<GrowthRecord>('/crm-web/frontapi/myvipcenter/grow/flow/list', data)
/** The sum of such records. */
export const growTotal = (data: GrowthQuery) => getNumber('/crm-web/frontapi/myvipcenter/grow/total/get', data, quietly)
