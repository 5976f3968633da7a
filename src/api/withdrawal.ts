import { minRequest } from '@/utils/request/min-request'
import { byTotal, sendOnce } from '@/utils/sending'
import { cashOutOnce, earlierWithdrawal } from './maker'
import type { Amount, Id, ItemPaging, PagedReply } from './types'

export interface WithdrawalRequest {
  /** The receipt channel's type and id. */
  type: number
  channelId: Id
  amount: Amount
  /** 9 takes the money from the share income, nothing from the commission. */
  accountType?: 9
}

export interface WithdrawalRecord {
  receiptTypeStr: string
  accountNo: string
  cashAmount: Amount
  createTime: string | number
  /** 0 pending, 1 succeeded, 2 failed. */
  auditStatus: number
}

/** The yuan that can be withdrawn. */
export const get = () => minRequest.get<number>('/fintra-web/frontapi/withdrawal/balance/get')
/** The withdrawals of the commission so far. */
export const list = (
  data: ItemPaging & { auditStatus?: string; userId?: Id; type: 1 },
): Promise<PagedReply<WithdrawalRecord>> => minRequest.get('/fintra-web/frontapi/withdrawal/apply/list', data)
/** Asks for a withdrawal. */
export function add(data: WithdrawalRequest) {
  const send = () => minRequest.post('/fintra-web/frontapi/withdrawal/apply/add', data)
  if (data.accountType) return cashOutOnce('crashRecordShare', send)
  const last = () => list({ currentPage: 1, itemsPerPage: 1, type: 1 })
  return sendOnce({
    name: 'withdrawal',
    place: 'MyDistributionCashRecord',
    waits: true,
    send,
    ...byTotal(last),
    earlier: earlierWithdrawal,
  })
}
