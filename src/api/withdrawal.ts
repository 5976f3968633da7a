import { minRequest } from '@/utils/request/min-request'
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
/** Asks for a withdrawal. */
export const add = (data: WithdrawalRequest) => minRequest.post('/fintra-web/frontapi/withdrawal/apply/add', data)
/** The withdrawals so far. */
export const list = (
  data: ItemPaging & { auditStatus?: string; userId: Id; type: 1 },
): Promise<PagedReply<WithdrawalRecord>> => minRequest.get('/fintra-web/frontapi/withdrawal/apply/list', data)
