import { orNoneAtFirst } from '@/utils/or-none'
import type { JsonText } from '@/utils/request/json-text'
import { getRecord, postList, postRecord } from './ask'
import { changeTypes } from './codes/account'
import type { incomeAccounts, incomeKinds } from './codes/earning'
import type { Amount, CodeOf, Id, Paging } from './types'

export { countCom, countOrderByTime } from './maker'

export interface PointsFlowEntry {
  /** "签到奖励" */
  processTypeStr: string
  type: CodeOf<typeof changeTypes>
  /** Points, without a sign. */
  changeAmount: number
  createTime: string | number
}

export interface MakerIncomeRecord {
  id: Id
  /** Only `frozen`, `frozenReturned` and `returned` open a page about it; of the share income only `frozen`. */
  processType: CodeOf<typeof incomeKinds>
  processTypeStr: string
  changeType: CodeOf<typeof changeTypes>
  /** With its sign or without. */
  changeAmount: Amount
  createTime: string | number
  changeDetail?: JsonText<MakerIncomeDetail>
}

export interface MakerIncomeDetail {
  orderCode?: string
  returnCode?: string
  /** The buyer's. */
  mobile?: string
  orderTime?: string | number
  /** For all pieces together: `itemAmount` is what the buyer paid, `makerAmount` what it brings. */
  items?: { productPic: string; productCname: string; itemAmount: Amount; makerAmount: Amount }[]
}

export interface MakerIncomeDayGroup {
  date: string
  childList?: MakerIncomeRecord[]
}

interface IncomeQuery extends Partial<Paging> {
  /** One record, of either account: nothing else is asked for then. */
  id?: Id
  /** "YYYY-MM-DD" or "YYYY-MM-DD HH:mm:ss"; both days are included. */
  startTime?: string
  endTime?: string
  processType?: Id
  accountType?: CodeOf<typeof incomeAccounts>
}

export interface ConfigEntry {
  /** In the category "PROCESS_TYPE" one of `incomeKinds`. */
  code: string
  name: string
  /** There one of `incomeParents`: the menu lacks what has none. */
  parentCode?: string
}

/** What came into the points account, or what left it: the latest first. */
export const flowList = (data: Paging & { type: CodeOf<typeof changeTypes> }) =>
  getRecord<{ balanceAmount: number; flowDetailList?: { list?: PointsFlowEntry[] } }>(
    '/membra-web/frontapi/myintegraldetail/flow/list',
    data,
  ).then(orNoneAtFirst({ balanceAmount: 0 }, data.page === 1 && data.type !== changeTypes.loss))
/** A maker's income or the share income, day by day: the latest first. `limit` may count records or days. */
export const listComOrder = (data: IncomeQuery) => postList<MakerIncomeDayGroup>('/agent-web/makerOrder/listCom', data)
export const listMultiCode = (data: { categories: string[] }) =>
  postRecord<Record<string, ConfigEntry[]>>('/membra-web/public/config/listMultiCode', data)
