import { orNone } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './ask'
import { type rechargeReviews, walletRequests } from './codes/account'
import { byTotal } from './has-arrived'
import type { Amount, CodeOf, Id, Paging } from './types'

export interface WalletBalance {
  /** What can be spent. */
  balanceAmount: Amount
  /** All that was recharged so far. */
  cumulateAmount: Amount
  freezenAmount?: Amount
}

export interface WalletRecord {
  id?: Id
  /** An application's is one of `walletRequests`, a movement's one of `walletFlows`. */
  type: number
  /** Gives the sign: see `walletGains`. */
  processType: number
  /** What has come of an application. */
  processTypeStr?: CodeOf<typeof rechargeReviews>
  /** Without a sign. */
  changeAmount: Amount
  createTime: string
}

interface WalletRecordQuery extends Paging {
  /** "YYYY-MM-DD HH:mm:ss" */
  createTimeStart: string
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
  /** Yuan, as typed in: the staff compares it with what has come in. */
  changeAmount: string
  processDetail: Remitter & {
    receivingBank: string
    receivingName: string
    receivingNumber: string
    /** "YYYY-MM-DD HH:mm". */
    payTime: string
    /** The voucher's picture. */
    payUrl: string
  }
}

export const walletAccount = () =>
  getRecord<WalletBalance>('/membra-web/frontapi/myindividual/account/get').then(
    orNone({ balanceAmount: 0, cumulateAmount: 0 }),
  )
/** The member's applications. */
export const applyList = (data: WalletRecordQuery) =>
  getList<WalletRecord>('/membra-web/frontapi/myindividual/apply/list', data)
/** What came into the wallet and what left it. */
export const walletFlowList = (data: WalletRecordQuery) =>
  getList<WalletRecord>('/membra-web/frontapi/myindividual/flow/list', data)
/** The shop's bank cards, to which recharges are remitted; `key` is "bank*holder*number". */
export const queryByStatus = () => getList<{ key: string }>('/membra-web/frontapi/myindividual/receivecard/list')
/** The remitter of the last application, by the member's id. */
export const remitterRecord = (data: { entityId: Id }) =>
  getRecord<Remitter>('/membra-web/frontapi/myindividual/remitter/get', data)
const always = { createTimeStart: '2000-01-01 00:00:00', createTimeEnd: '2999-12-31 23:59:59' }
/** Asks for a recharge. Once the staff has approved it, the service adds the money, and a line to `flow/list`. */
export const addWallet = (data: RechargeApplication) =>
  sendOnce({
    name: 'recharge',
    place: 'MyIndividualWallet',
    content: data,
    send: () => minRequest.post('/membra-web/frontapi/myindividual/apply/add', data),
    ...byTotal(() => applyList({ page: 1, limit: 1, type: walletRequests.recharge, ...always })),
  })
