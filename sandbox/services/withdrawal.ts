/*
 * Lets a member withdraw income to one of their own receiving accounts, and lists the commission
 * withdrawals. A request is checked for its amount, then the minimum of its account, then the
 * receiver, and only then filed by `addMoneyApplication`, which has the last word on whether the
 * balance suffices. Amounts are handled in cents and shown in yuan.
 */
import { receiptChannelTypes, withdrawalStatuses } from '@/api/codes/account'
import { incomeAccounts } from '@/api/codes/earning'
import type { WithdrawalRecord } from '@/api/withdrawal'
import { maskAccount } from '../identity'
import { needsLogin, needsUserId, defineAlternatives, pageResponse, refuse, defineServices } from '../service'
import {
  addMoneyApplication,
  moneyApplicationsOf,
  balanceOf,
  toCents,
  settingTexts,
  timeText,
  toYuan,
  type AccountKind,
  type MoneyApplication,
} from '../world'
import { ownReceiptChannel } from './receipt-channel'

const receiverTypeTexts: Record<number, string> = {
  [receiptChannelTypes.alipay]: '支付宝',
  [receiptChannelTypes.wechat]: '微信',
  [receiptChannelTypes.bankCard]: '银行卡',
}
const statusByDecision = {
  open: withdrawalStatuses.pending,
  approved: withdrawalStatuses.succeeded,
  refused: withdrawalStatuses.failed,
}

/**
 * An application without a receiver is shown as a bank card with an empty account number.
 */
const withdrawalRow = ({ amount, status, createdAt, receiver }: MoneyApplication): WithdrawalRecord => ({
  receiptTypeStr: receiverTypeTexts[receiver?.type ?? receiptChannelTypes.bankCard],
  accountNo: receiver?.accountNo ?? '',
  cashAmount: toYuan(amount),
  createTime: timeText(createdAt),
  auditStatus: statusByDecision[status],
})

/**
 * In cents, so at most 9,999.99 yuan for each withdrawal.
 */
const maxWithdrawalCents = 999_999

/**
 * Accepts a number or a text and returns cents: 12.5 gives 1250. The pattern refuses signs and a
 * third decimal, and `!amount` refuses zero.
 */
export function readWithdrawalCents(yuan: unknown) {
  const amount = toCents(Number(yuan))
  if (!/^\d+(\.\d{1,2})?$/.test(String(yuan)) || !amount || amount > maxWithdrawalCents) throw refuse('提现金额不正确')
  return amount
}

/**
 * Only the share account has a minimum. Accounts missing here count as 0 below.
 */
const minCentsByAccount: Partial<Record<AccountKind, number>> = { share: toCents(Number(settingTexts.min_cash_out)) }

export const alternatives = defineAlternatives({
  // A real service may send fractions of a cent, since commissions are shares of a price.
  'GET /fintra-web/frontapi/withdrawal/balance/get': (response) => void (response.data += 0.007),
})

export default defineServices({
  'POST /fintra-web/frontapi/withdrawal/apply/add': needsLogin(({ member, body }) => {
    // Any other account type, even a missing one, means commission.
    const account = Number(body.accountType) === incomeAccounts.share ? 'share' : 'commission'
    const amount = readWithdrawalCents(body.amount)
    if (amount < (minCentsByAccount[account] ?? 0)) throw refuse(`单笔最低提现金额为${settingTexts.min_cash_out}元`)
    const { type, accountNo, bankName } = ownReceiptChannel(member, body.channelId)
    // The application keeps its own masked copy of the receiver, so the list needs neither the
    // full number nor the channel.
    const receiver = { type, accountNo: maskAccount(accountNo), bankName }
    // A falsy result means that the balance is too small. Leaving this check to the call that
    // files the application keeps two quick requests from both passing it.
    if (!addMoneyApplication({ memberId: member.id, account, kind: 'withdrawal', amount, receiver }))
      throw refuse('可提现金额不足')
  }),
  'GET /fintra-web/frontapi/withdrawal/balance/get': needsLogin(({ member }) =>
    toYuan(balanceOf(member.id, 'commission')),
  ),
  'GET /fintra-web/frontapi/withdrawal/apply/list': needsUserId(({ member, query }) => {
    // Compares with undefined, because the status 0 is a real filter and a test for truthiness
    // could drop it.
    const wanted = query.auditStatus
    const rows = moneyApplicationsOf(member.id, 'commission').map(withdrawalRow)
    return pageResponse(
      rows.filter(({ auditStatus }) => wanted === undefined || auditStatus === Number(wanted)),
      query,
    )
  }),
})
