import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { sendOnce } from '@/utils/sending'
import { getList, getNumber } from './requests'
import type { receiptChannelTypes, withdrawalStatuses } from './codes/account'
import type { incomeAccounts } from './codes/earning'
import { findByTotal } from './find-outcome'
import { cashOutOnce, earlierWithdrawalMessage } from './maker'
import type { Amount, CodeOf, Id, ItemPaging } from './types'

/**
 * A request to withdraw money. Without an `accountType`, the money is taken from the member's commission. `userId`
 * isn't sent to the service.
 */
type WithdrawalRequest = {
  /** Type of the account to which the money is paid. */
  type: CodeOf<typeof receiptChannelTypes>
  channelId: Id
  /** Amount that leaves the balance, before any fees. */
  amount: Amount
} & ({ accountType: typeof incomeAccounts.share } | { accountType?: undefined; userId: Id })

export interface WithdrawalRecord {
  /** Name of the receiving account's type, such as "支付宝". */
  receiptTypeStr?: string
  accountNo?: string
  cashAmount: Amount
  createTime: string | number
  auditStatus: CodeOf<typeof withdrawalStatuses>
}

/**
 * Returns the commission that can be withdrawn, in yuan. Must match the `balanceAmount` of both `getCommissionAccount`
 * and `commissionAccountGet`.
 */
export const get = () => loadAfterChanges('withdrawal', () => getNumber('/fintra-web/frontapi/withdrawal/balance/get'))
/**
 * Returns the withdrawals of the member's commission, to all types of accounts. `type` is always 1. `auditStatus` is
 * one of `withdrawalStatuses`.
 */
export const list = (data: ItemPaging & { auditStatus?: string; userId: Id }) =>
  getList<WithdrawalRecord>('/fintra-web/frontapi/withdrawal/apply/list', { type: 1, ...data })
/**
 * Requests a withdrawal. The service must take the money from the balance at once, and return it if the staff refuses.
 * Withdrawals of income from sharing must appear in `cashOut/listRecordsPage`.
 */
export function add(request: WithdrawalRequest) {
  const send = (data: object, options?: RequestOptions) =>
    minRequest.post('/fintra-web/frontapi/withdrawal/apply/add', data, options)
  if (request.accountType) return cashOutOnce('crashRecordShare', (options) => send(request, options))
  const { userId, ...data } = request
  return sendOnce({
    name: 'withdrawal',
    resultPage: 'MyDistributionCashRecord',
    waits: true,
    send: (options) => send(data, options),
    ...findByTotal(() => list({ userId, currentPage: 1, itemsPerPage: 1 })),
    earlierMessage: earlierWithdrawalMessage,
  })
}
