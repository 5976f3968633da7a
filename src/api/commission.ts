import { withDefaults } from '@/utils/with-defaults'
import { getList, getRecord } from './requests'
import type { captainCommissionStates, captainCommissionTypes } from './codes/neighbours'
import type { Amount, CodeOf, Id, Paging } from './types'

export interface CommissionFlow {
  id: Id
  type: CodeOf<typeof captainCommissionTypes>
  typeStr: string
  accountProcessType: CodeOf<typeof captainCommissionStates>
  accountProcessTypeStr: string
  /** Amount of commission in this transaction, without a sign. */
  changeAmount: Amount
  createTime: string
  /**
   * Code of the order that has earned the commission, or that the commission has paid for. Missing if there is no
   * order.
   */
  orderCode?: string
  orderCreateTime?: string
  /** Nickname of the buyer who has placed the order. */
  nickname?: string
  /** Picture of the buyer who has placed the order. */
  headPicUrl?: string
  /** Mobile number of the buyer who has placed the order. */
  mobile?: string
}

interface CommissionFlowQuery extends Paging {
  type?: CodeOf<typeof captainCommissionTypes>
  accountProcessType?: CodeOf<typeof captainCommissionStates>
  /** Start of the period, as "YYYY-MM-DD 00:00:00". */
  createTimeStart?: string
  /** End of the period, as "YYYY-MM-DD 23:59:59". */
  createTimeEnd?: string
}

/**
 * Returns the member's commission as a captain and as a distributor, in yuan. `balanceAmount` can be withdrawn,
 * `cumulateAmount` is all that was ever earned, and `freezenAmount` is still frozen.
 */
export const commissionAccountGet = () =>
  getRecord<{
    balanceAmount: number
    cumulateAmount: number
    freezenAmount: number
  }>('/hermes-web/frontapi/communitygrouponcommission/account/get').then(
    withDefaults({ balanceAmount: 0, cumulateAmount: 0, freezenAmount: 0 }),
  )
/**
 * Returns the commission that was earned, spent or taken back, latest first, without withdrawals. Some services return
 * the rows of each page in the opposite order.
 */
export const commissionFlowList = (data: CommissionFlowQuery) =>
  getList<CommissionFlow>('/hermes-web/frontapi/communitygrouponcommission/flow/list', data)
export const commissionFlowGet = (data: { id: Id }) =>
  getRecord<CommissionFlow>('/hermes-web/frontapi/communitygrouponcommission/flow/get', data)
