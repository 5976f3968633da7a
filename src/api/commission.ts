import { orNone } from '@/utils/or-none'
import { getList, getRecord } from './ask'
import type { Id, Paging } from './types'

export interface CommissionFlow {
  id: Id
  type: number
  typeStr?: string
  /** 1 paid out, 3 frozen, 4 spent, 5 released, 6 after-sale, 7 order taken back. */
  accountProcessType: number
  accountProcessTypeStr?: string
  /** Without a sign. */
  changeAmount: number
  createTime: string
  orderCode?: string
  orderCreateTime?: string
  nickname?: string
  headPicUrl?: string
  mobile?: string
}

interface CommissionFlowQuery extends Paging {
  type?: number
  accountProcessType?: number
  createTimeStart?: string
  createTimeEnd?: string
}

export const commissionAccountGet = () =>
  getRecord<{
    balanceAmount: number
    cumulateAmount: number
    freezenAmount: number
  }>('/hermes-web/frontapi/communitygrouponcommission/account/get').then(
    orNone({ balanceAmount: 0, cumulateAmount: 0, freezenAmount: 0 }),
  )
/** What came into the account and what left it. */
export const commissionFlowList = (data: CommissionFlowQuery) =>
  getList<CommissionFlow>('/hermes-web/frontapi/communitygrouponcommission/flow/list', data)
export const commissionFlowGet = (data: { id: Id }) =>
  getRecord<CommissionFlow>('/hermes-web/frontapi/communitygrouponcommission/flow/get', data)
