import { orNoneAtFirst } from '@/utils/or-none'
import type { JsonText } from '@/utils/request/json-text'
import { getRecord, postList, postRecord } from './ask'
import type { Amount, Id, Paging } from './types'

export { countCom, countOrderByTime } from './maker'

export interface PointsFlowEntry {
  processTypeStr?: string
  /** 1 = earned. */
  type: number
  changeAmount: number
  createTime: string | number
}

export interface MakerIncomeRecord {
  id: Id
  processType: number
  processTypeStr?: string
  /** 1 = money in. */
  changeType: number
  /** Some services write it with its sign. */
  changeAmount: Amount
  createTime: string | number
  changeDetail?: JsonText<MakerIncomeDetail>
}

export interface MakerIncomeDetail {
  orderCode?: string
  returnCode?: string
  mobile?: string
  /** Some services write texts, others ms. */
  orderTime?: string | number
  items?: { productPic: string; productCname: string; itemAmount: Amount; makerAmount: Amount }[]
}

export interface MakerIncomeDayGroup {
  date: string
  childList?: MakerIncomeRecord[]
}

interface IncomeQuery extends Partial<Paging> {
  id?: Id
  startTime?: string
  endTime?: string
  processType?: Id
  /** 9 = the share income. */
  accountType?: number
}

export interface ConfigEntry {
  code: string
  name: string
  parentCode?: string
}

/** `type` 1 earned, 2 spent. */
export const flowList = (data: Paging & { type?: number }) =>
  getRecord<{ balanceAmount: number; flowDetailList?: { list?: PointsFlowEntry[] } }>(
    '/membra-web/frontapi/myintegraldetail/flow/list',
    data,
  ).then(orNoneAtFirst({ balanceAmount: 0 }, data.page === 1 && data.type !== 2))
/** A maker's income, day by day. */
export const listComOrder = (data: IncomeQuery) => postList<MakerIncomeDayGroup>('/agent-web/makerOrder/listCom', data)
export const listMultiCode = (data: { categories: string[] }) =>
  postRecord<Record<string, ConfigEntry[]>>('/membra-web/public/config/listMultiCode', data)
