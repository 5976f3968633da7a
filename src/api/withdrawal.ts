import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getList, getNumber } from './ask'
import type { channelTypes, withdrawalStatuses } from './codes/account'
import type { incomeAccounts } from './codes/earning'
import { byTotal } from './has-arrived'
import { cashOutOnce, earlierWithdrawal } from './maker'
import type { Amount, CodeOf, Id, ItemPaging } from './types'

/** Without an `accountType` the money is taken from the member's commission. The `userId` isn't sent. */
type WithdrawalRequest = {
  /** What kind of account the receipt channel is. */
  type: CodeOf<typeof channelTypes>
  channelId: Id
  /** What leaves the balance, before any fees. */
  amount: Amount
} & ({ accountType: typeof incomeAccounts.share } | { accountType?: undefined; userId: Id })

export interface WithdrawalRecord {
  /** "支付宝" */
  receiptTypeStr?: string
  accountNo?: string
  cashAmount: Amount
  createTime: string | number
  auditStatus: CodeOf<typeof withdrawalStatuses>
}

/** The commission that can be withdrawn, in yuan: the `balanceAmount` of `getCommissionAccount`, and of a captain's account. */
export const get = () => getNumber('/fintra-web/frontapi/withdrawal/balance/get')
/**
 * The withdrawals of the commission so far, to all kinds of accounts: `type` is always 1. `auditStatus` is one of
 * `withdrawalStatuses`.
 */
export const list = (data: ItemPaging & { auditStatus?: string; userId: Id }) =>
  getList<WithdrawalRecord>('/fintra-web/frontapi/withdrawal/apply/list', { type: 1, ...data })
/**
 * Asks for a withdrawal. The money leaves the balance at once, and comes back if the staff refuses. What is taken from the
 * share income stands in `cashOut/listRecordsPage`.
 */
export function add(request: WithdrawalRequest) {
  const send = (data: object) => minRequest.post('/fintra-web/frontapi/withdrawal/apply/add', data)
  if (request.accountType) return cashOutOnce('crashRecordShare', () => send(request))
  const { userId, ...data } = request
  return sendOnce({
    name: 'withdrawal',
    place: 'MyDistributionCashRecord',
    waits: true,
    send: () => send(data),
    ...byTotal(() => list({ userId, currentPage: 1, itemsPerPage: 1 })),
    earlier: earlierWithdrawal,
  })
}
