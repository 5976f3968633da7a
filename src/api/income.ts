import { withDefaultsOnFirstPage } from '@/utils/with-defaults'
import type { JsonText } from '@/utils/request/json-text'
import { getRecord, postList, postRecord } from './requests'
import { transactionDirections } from './codes/account'
import type { incomeAccounts, incomeKinds } from './codes/earning'
import type { Amount, CodeOf, Id, Paging } from './types'

export { countCom, countOrderByTime } from './maker'

export interface PointsFlowEntry {
  /** Reason why the points have changed, such as "签到奖励". */
  processTypeStr: string
  type: CodeOf<typeof transactionDirections>
  /** Number of points without a sign. `type` says whether they were gained or lost. */
  changeAmount: number
  createTime: string | number
}

export interface MakerIncomeRecord {
  id: Id
  /**
   * Reason why the income has changed. In the list of a maker's own income, only `frozen`, `frozenReturned` and
   * `returned` open a detail page. In the list of income from sharing, only `frozen` does.
   */
  processType: CodeOf<typeof incomeKinds>
  processTypeStr: string
  changeType: CodeOf<typeof transactionDirections>
  /** Amount in yuan. A loss may come with or without a minus sign, so the app goes by `changeType`. */
  changeAmount: Amount
  createTime: string | number
  changeDetail?: JsonText<MakerIncomeDetail>
}

export interface MakerIncomeDetail {
  orderCode?: string
  returnCode?: string
  /** Mobile number of the buyer. */
  mobile?: string
  orderTime?: string | number
  /**
   * Products of the order. `itemAmount` is what the buyer paid for all pieces of a product, `makerAmount` the income
   * from them. If income was taken back for a return, these are the products of the return, with the refund and the
   * lost income.
   */
  items?: { productPic: string; productCname: string; itemAmount: Amount; makerAmount: Amount }[]
}

export interface MakerIncomeDayGroup {
  date: string
  childList?: MakerIncomeRecord[]
}

interface IncomeQuery extends Partial<Paging> {
  /**
   * Id of a single record, from a maker's own income or from the income from sharing. Only `page` and `limit` are sent
   * together with it.
   */
  id?: Id
  /** Start of the period, as "YYYY-MM-DD" or "YYYY-MM-DD HH:mm:ss". This day or second is included. */
  startTime?: string
  /**
   * End of the period, as "YYYY-MM-DD" or "YYYY-MM-DD HH:mm:ss". This day or second is included. If the member has
   * chosen a month, the period always ends on the 31st, even if the month is shorter.
   */
  endTime?: string
  processType?: Id
  accountType?: CodeOf<typeof incomeAccounts>
}

export interface ConfigEntry {
  /** Code of the entry. In the category "PROCESS_TYPE", this is one of `incomeKinds`. */
  code: string
  name: string
  /**
   * Code of the group to which the entry belongs. In the category "PROCESS_TYPE", this is one of `incomeParentCodes`.
   * Entries without this code are missing from the filter menu.
   */
  parentCode?: string
}

/**
 * Returns the balance of the member's points account, together with its gains or its losses. The service should send
 * the latest entries first, since the page keeps their order.
 */
export const flowList = (data: Paging & { type: CodeOf<typeof transactionDirections> }) =>
  getRecord<{ balanceAmount: number; flowDetailList?: { list?: PointsFlowEntry[] } }>(
    '/membra-web/frontapi/myintegraldetail/flow/list',
    data,
  ).then(withDefaultsOnFirstPage({ balanceAmount: 0 }, data.page === 1 && data.type !== transactionDirections.loss))
/**
 * Returns a maker's own income or the income from sharing, grouped by day, latest first. `limit` may count either
 * records or days.
 */
export const listComOrder = (data: IncomeQuery) => postList<MakerIncomeDayGroup>('/agent-web/makerOrder/listCom', data)
export const listMultiCode = (data: { categories: string[] }) =>
  postRecord<Record<string, ConfigEntry[]>>('/membra-web/public/config/listMultiCode', data)
