import { orNone } from '@/utils/or-none'
import { getList, getRecord } from './ask'
import type { flowStates, flowTypes } from './codes/neighbours'
import type { Amount, CodeOf, Id, Paging } from './types'

export interface CommissionFlow {
  id: Id
  type: CodeOf<typeof flowTypes>
  typeStr: string
  accountProcessType: CodeOf<typeof flowStates>
  accountProcessTypeStr: string
  /** Without a sign. */
  changeAmount: Amount
  createTime: string
  /** Where it comes from an order: that, and its buyer. */
  orderCode?: string
  orderCreateTime?: string
  nickname?: string
  headPicUrl?: string
  mobile?: string
}

interface CommissionFlowQuery extends Paging {
  type?: CodeOf<typeof flowTypes>
  accountProcessType?: CodeOf<typeof flowStates>
  /** "YYYY-MM-DD 00:00:00" and "YYYY-MM-DD 23:59:59". */
  createTimeStart?: string
  createTimeEnd?: string
}

/** In yuan: what can be withdrawn, what was earned so far, and what is still frozen. */
export const commissionAccountGet = () =>
  getRecord<{
    balanceAmount: number
    cumulateAmount: number
    freezenAmount: number
  }>('/hermes-web/frontapi/communitygrouponcommission/account/get').then(
    orNone({ balanceAmount: 0, cumulateAmount: 0, freezenAmount: 0 }),
  )
/** What came into the account, and what was spent or taken back of it: no withdrawals, which `flowStates` doesn't know. */
export const commissionFlowList = (data: CommissionFlowQuery) =>
  getList<CommissionFlow>('/hermes-web/frontapi/communitygrouponcommission/flow/list', data)
export const commissionFlowGet = (data: { id: Id }) =>
  getRecord<CommissionFlow>('/hermes-web/frontapi/communitygrouponcommission/flow/get', data)
