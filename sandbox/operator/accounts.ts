/*
 * Turns the money applications that are still open into table rows, last one in the list first,
 * each with a button to approve and one to refuse. The list is read afresh at each call of `rows`,
 * and both buttons hand the record itself to `decideOnMoneyApplication`.
 */
import { html } from 'hono/html'
import {
  moneyApplications as allApplications,
  decideOnMoneyApplication,
  memberById,
  timeText,
  toYuan,
  type MoneyApplication,
} from '../world'
import type { Section } from './section'

const accountNames: Record<MoneyApplication['account'], string> = {
  points: '积分',
  growth: '成长值',
  wallet: '钱包',
  commission: '佣金',
  captain: '团长佣金',
  maker: '创客收益',
  share: '分享收益',
}

/**
 * Without a remittance the receiver's bank and account number are shown; `filter(Boolean)` leaves
 * out a missing one, so no receiver at all gives an empty cell.
 */
const bankDetailsOf = ({ receiver, remittance }: MoneyApplication) =>
  remittance
    ? html`<span
        >${remittance.remitterName} ${remittance.remitterBank} ${remittance.remitterNumber}<br />${remittance.payTime}
        <a href="${remittance.payUrl}" target="_blank" rel="noopener">凭证</a></span
      >`
    : [receiver?.bankName, receiver?.accountNo].filter(Boolean).join(' ')

/** Members' open applications to add money to an account or to withdraw money. */
export const moneyApplicationsSection: Section = {
  title: '充值与提现申请',
  rows: () =>
    allApplications
      .filter(({ status }) => status === 'open')
      .toReversed()
      .map((one) => ({
        id: one.id,
        cells: {
          会员: memberById(one.memberId)?.mobile ?? one.memberId,
          申请: `${accountNames[one.account]}${one.kind === 'recharge' ? '充值' : '提现'}`,
          金额: `¥${toYuan(one.amount).toFixed(2)}`,
          账户: bankDetailsOf(one),
          时间: timeText(one.createdAt),
        },
        actions: {
          通过: () => decideOnMoneyApplication(one, true),
          不通过: () => decideOnMoneyApplication(one, false, '与银行记录不符'),
        },
      })),
}
