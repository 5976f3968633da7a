import { withDefaults } from '@/utils/with-defaults'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './requests'
import { type walletApprovalResults, walletApplicationTypes } from './codes/account'
import { findByTotal } from './find-outcome'
import type { Amount, CodeOf, Id, Paging } from './types'

export interface WalletBalance {
  /** Money in the wallet that can be spent. */
  balanceAmount: Amount
  /** Total of all recharges so far. */
  cumulateAmount: Amount
  freezenAmount?: Amount
}

export interface WalletRecord {
  id?: Id
  /**
   * Kind of the record: one of `walletApplicationTypes` for an application, one of `walletTransactionTypes` for a
   * transaction.
   */
  type: number
  /** Code that says whether money was added or taken: see `walletGainTypes`. */
  processType: number
  /** State of the staff's approval, such as "待审核". Only applications have this field, not transactions. */
  processTypeStr?: CodeOf<typeof walletApprovalResults>
  /** Amount by which the wallet's balance changes, without a sign. */
  changeAmount: Amount
  createTime: string
}

interface WalletRecordQuery extends Paging {
  /** Start of the period as "YYYY-MM-DD HH:mm:ss". */
  createTimeStart: string
  /** End of the period as "YYYY-MM-DD HH:mm:ss". */
  createTimeEnd: string
  type?: number
}

export interface Remitter {
  remitterBank: string
  remitterSubBank: string
  remitterName: string
  remitterNumber: string
}

export interface RechargeApplication {
  /** Amount in yuan, as the member has typed it. The staff compares it with the money that has arrived. */
  changeAmount: string
  processDetail: Remitter & {
    receivingBank: string
    receivingName: string
    receivingNumber: string
    /** Time of the payment as "YYYY-MM-DD HH:mm". */
    payTime: string
    /** Url of the picture that proves the payment. */
    payUrl: string
  }
}

export const walletAccount = () =>
  getRecord<WalletBalance>('/membra-web/frontapi/myindividual/account/get').then(
    withDefaults({ balanceAmount: 0, cumulateAmount: 0 }),
  )
/** Returns the member's applications for changes of the wallet's balance, such as recharges. */
export const applyList = (data: WalletRecordQuery) =>
  getList<WalletRecord>('/membra-web/frontapi/myindividual/apply/list', data)
/** Returns the transactions of the wallet: money added and money taken. */
export const walletFlowList = (data: WalletRecordQuery) =>
  getList<WalletRecord>('/membra-web/frontapi/myindividual/flow/list', data)
/** Returns the shop's bank cards, to which members transfer money for a recharge. `key` is "bank*holder*number". */
export const queryByStatus = () => getList<{ key: string }>('/membra-web/frontapi/myindividual/receivecard/list')
/**
 * Returns the bank account from which the member has paid for the last recharge of the wallet. `entityId` is the
 * member's id.
 */
export const remitterRecord = (data: { entityId: Id }) =>
  getRecord<Remitter>('/membra-web/frontapi/myindividual/remitter/get', data)
const always = { createTimeStart: '2000-01-01 00:00:00', createTimeEnd: '2999-12-31 23:59:59' }
/**
 * Applies for a recharge of the wallet. Once the staff has approved the recharge, the service must add the money, and a
 * row to `flow/list`.
 */
export const addWallet = (data: RechargeApplication) =>
  sendOnce({
    name: 'recharge',
    resultPage: 'MyIndividualWallet',
    content: data,
    send: () => minRequest.post('/membra-web/frontapi/myindividual/apply/add', data),
    ...findByTotal(() => applyList({ page: 1, limit: 1, type: walletApplicationTypes.recharge, ...always })),
  })
