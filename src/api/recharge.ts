import { orNone } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord } from './ask'
import { byTotal } from './has-arrived'
import type { Id, Paging } from './types'

export interface WalletBalance {
  balanceAmount: number
  cumulateAmount: number
  freezenAmount: number
}

export interface WalletRecord {
  id?: Id
  /** Applications: 5001 recharge, 5007 deduction. Account flow: 1 recharge, 2 deduction, 3 order. */
  type: number
  processType: number
  processTypeStr?: string
  changeAmount: number
  createTime: string
}

const rechargeType = 5001

interface WalletRecordQuery extends Paging {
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
/** The member's recharges. */
export const applyList = (data: WalletRecordQuery) =>
  getList<WalletRecord>('/membra-web/frontapi/myindividual/apply/list', data)
/** What came into the wallet and what left it. */
export const walletFlowList = (data: WalletRecordQuery) =>
  getList<WalletRecord>('/membra-web/frontapi/myindividual/flow/list', data)
/** The bank cards that take recharges; `key` is "bank*holder*number". */
export const queryByStatus = () => getList<{ key: string }>('/membra-web/frontapi/myindividual/receivecard/list')
/** The remitter of the member's last application. */
export const remitterRecord = (data: { entityId: Id }) =>
  getRecord<Remitter>('/membra-web/frontapi/myindividual/remitter/get', data, quietly)
const always = { createTimeStart: '2000-01-01 00:00:00', createTimeEnd: '2999-12-31 23:59:59' }
/** Asks for a recharge. */
export const addWallet = (data: RechargeApplication) =>
  sendOnce({
    name: 'recharge',
    place: 'MyIndividualWallet',
    content: data,
    send: () => minRequest.post('/membra-web/frontapi/myindividual/apply/add', data),
    ...byTotal(() => applyList({ page: 1, limit: 1, type: rechargeType, ...always })),
  })
