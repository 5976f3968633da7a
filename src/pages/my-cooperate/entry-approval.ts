/*
 * Turns the status of a company's application into a state and a text. Refusals are handled first
 * because they may carry a reason; other statuses take their text from `texts`.
 */
import { merchantEntryStatus } from '@/api/codes/store'
import type { MerchantEntryApply } from '@/api/merchant-entry'

const texts: Record<number, string> = {
  [merchantEntryStatus.sent]: '正在审核中',
  [merchantEntryStatus.accepted]: '已审核通过，工作人员会线下与您联系',
  [merchantEntryStatus.depositDue]: '已审核通过，请及时缴纳质保金',
  [merchantEntryStatus.voucherSent]: '质保金缴纳凭证审核中',
  [merchantEntryStatus.voucherAccepted]: '质保金缴纳凭证已审核通过，工作人员会线下与您联系',
}
const withReason = (text: string, reason?: string) => (reason ? `${text}，原因：${reason}` : text)

/** Returns the state of a company's application, with the text that the company reads. */
export function approvalStateOf({ status, auditReason, voucherAuditRemark }: MerchantEntryApply) {
  if (status === merchantEntryStatus.refused)
    return { state: 'refused', text: withReason('审核不通过', auditReason) } as const
  // A refused voucher has its own remark, separate from the reason for refusing the application
  // itself.
  if (status === merchantEntryStatus.voucherRefused)
    return { state: 'refused', text: withReason('质保金缴纳凭证审核不通过', voucherAuditRemark) } as const
  // Only the two statuses that wait for an audit are pending; a deposit that is still due counts
  // as accepted.
  const isOpen = status === merchantEntryStatus.sent || status === merchantEntryStatus.voucherSent
  return { state: isOpen ? 'pending' : 'accepted', text: texts[status] ?? '' } as const
}
