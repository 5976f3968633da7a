/*
 * Lists the applications of merchants and offers the buttons that fit the status of each.
 * `merchantEntriesSection` builds one row per application, and `merchantActionsOf` compares the
 * status with the one each button starts from. A button writes the new status into the shared
 * application object, so the next call of `rows` offers other buttons.
 */
import { html } from 'hono/html'
import { merchantEntryStatus } from '@/api/codes/store'
import {
  merchantApplicationStatusTexts,
  makerByNumber,
  memberName,
  merchantApplications,
  timeText,
  type MerchantApplication,
} from '../world'
import { linksToPapers } from './papers'
import type { Section } from './section'

const { sent, accepted, refused, depositDue, voucherSent, voucherAccepted, voucherRefused } = merchantEntryStatus

function merchantActionsOf(entry: MerchantApplication) {
  // Returns a handler only if the entry has the status `from`, otherwise `undefined`, which hides
  // the button. An entry in `sent` gets the first three buttons below, one in `accepted` only the
  // request for the deposit.
  const makeStatusAction = (from: number, status: number, remarks: Partial<MerchantApplication> = {}) =>
    entry.status === from ? () => Object.assign(entry, { status, ...remarks }) : undefined
  return {
    通过: makeStatusAction(sent, accepted),
    '通过，待缴质保金': makeStatusAction(sent, depositDue),
    不通过: makeStatusAction(sent, refused, { auditReason: '营业执照照片不清晰，请重新上传' }),
    通知缴纳质保金: makeStatusAction(accepted, depositDue),
    凭证通过: makeStatusAction(voucherSent, voucherAccepted),
    凭证不通过: makeStatusAction(voucherSent, voucherRefused, { voucherAuditRemark: '凭证金额与质保金不一致' }),
  }
}

/** Applications of companies that want to sell in the shop. */
export const merchantEntriesSection: Section = {
  title: '商家入驻',
  // A missing or unknown number of the recommender gives an empty cell.
  rows: () =>
    merchantApplications.map((entry) => ({
      id: entry.id,
      cells: {
        会员: memberName(entry.memberId),
        企业: entry.orgName,
        证件: html`${linksToPapers({
          营业执照: entry.businessLicenceUrl,
          正面: entry.legalRepresentativeCertificateUrlPositive,
          反面: entry.legalRepresentativeCertificateUrlBack,
          其他证书: entry.otherLicenceUrl,
          质保金凭证: entry.registeredDepositVoucher,
        })}`,
        推荐人: makerByNumber(entry.makerNum ?? '')?.nickname ?? '',
        时间: timeText(entry.sentAt),
        状态: merchantApplicationStatusTexts[entry.status],
      },
      actions: merchantActionsOf(entry),
    })),
}
