import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList, getNumber } from './ask'
import { byTotal } from './has-arrived'
import { cashOutOnce, earlierWithdrawal } from './maker'
import type { Amount, Id, ItemPaging } from './types'

/** `accountType` 9 takes the money from the share income, nothing from the commission of the member with this `userId`. */
type WithdrawalRequest = {
  /** The receipt channel's type and id. */
  type: number
  channelId: Id
  amount: Amount
} & ({ accountType: 9 } | { accountType?: undefined; userId: Id })

export interface WithdrawalRecord {
  receiptTypeStr?: string
  accountNo?: string
  cashAmount: Amount
  createTime: string | number
  /** 0 pending, 1 succeeded, 2 failed. */
  auditStatus: number
}

/** The yuan that can be withdrawn. */
export const get = () => getNumber('/fintra-web/frontapi/withdrawal/balance/get')
/** The withdrawals of the commission so far. */
export const list = (data: ItemPaging & { auditStatus?: string; userId: Id; type: 1 }) =>
  getList<WithdrawalRecord>('/fintra-web/frontapi/withdrawal/apply/list', data)
/** Asks for a withdrawal. */
export function add(request: WithdrawalRequest) {
  const send = (data: object) => minRequest.post('/fintra-web/frontapi/withdrawal/apply/add', data)
  if (request.accountType) return cashOutOnce('crashRecordShare', () => send(request))
  const { userId, ...data } = request
  return sendOnce({
    name: 'withdrawal',
    place: 'MyDistributionCashRecord',
    waits: true,
    send: () => send(data),
    ...byTotal(() => list({ userId, currentPage: 1, itemsPerPage: 1, type: 1 })),
    earlier: earlierWithdrawal,
  })
}
