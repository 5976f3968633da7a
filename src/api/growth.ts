import { guidActivityPlatform } from '@/utils/platform'
import { withDefaults } from '@/utils/with-defaults'
import { getList, getNumber, getRecord } from './requests'
import type { transactionDirections } from './codes/account'
import type { Coupon } from './coupon'
import type { CodeOf, Id, Paging } from './types'

export interface LevelInterest {
  name?: string
  picUrl?: string
  information?: string
  /** Page of the app, such as "/pages/my-sign/index", or a web address. */
  linkUrl?: string
}

export interface GrowthRecord {
  /** Reason why the growth points have changed, such as "购物奖励". */
  opeReason: string
  channelCodeStr?: string
  changeType: CodeOf<typeof transactionDirections>
  /** Number of growth points without a sign. `changeType` says whether they were gained or lost. */
  changeAmount: number
  createTime: string
}

interface GrowthQuery extends Paging {
  /** Start of the period as "YYYY-MM-DD HH:mm:ss". Missing or null means no limit. */
  createTimeStart?: string | null
  /** End of the period as "YYYY-MM-DD HH:mm:ss". Missing or null means no limit. */
  createTimeEnd?: string | null
}

/** Returns the benefits of a membership level. `id` is the id of the level. */
export const levelInterests = (data: { id: Id }) =>
  getRecord<{ coupons?: Coupon[]; interests?: LevelInterest[] }>('/crm-web/frontapi/myvipcenter/interests/get', {
    platformType: guidActivityPlatform,
    ...data,
  }).then(withDefaults({}))
/** Returns the member's number of growth points. */
export const growAccount = () =>
  getRecord<{ balanceAmount: number }>('/crm-web/frontapi/myvipcenter/grow/account/get').then(
    withDefaults({ balanceAmount: 0 }),
  )
/**
 * Returns the changes of the member's growth points, latest first. Some services return the rows of each page in the
 * opposite order.
 */
export const growFlow = (data: GrowthQuery) =>
  getList<GrowthRecord>('/crm-web/frontapi/myvipcenter/grow/flow/list', data)
/**
 * Returns the sum of all changes of the growth points in this period. The sum is below 0 if more points were lost than
 * gained.
 */
export const growTotal = (data: GrowthQuery) => getNumber('/crm-web/frontapi/myvipcenter/grow/total/get', data)
