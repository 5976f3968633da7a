/*
 * Keeps companies' applications to sell in the shop, one row per member as long as rows are added
 * through `applyAsMerchant`. A first application is appended, while a later one takes the place of
 * the member's row and keeps its id. Both start with the status `sent`.
 */
import { merchantEntryStatus } from '@/api/codes/store'
import type { MerchantEntryForm } from '@/api/merchant-entry'
import { day, now } from '../tools/clock'
import { nextId, table } from '../tools/table'
import { demoDocuments } from './demo-documents'

/**
 * Application of a company that wants to sell in this shop. Numbers are stored in full here, and masked in responses.
 */
export interface MerchantApplication extends MerchantEntryForm {
  id: number
  memberId: number
  status: (typeof merchantEntryStatus)[keyof typeof merchantEntryStatus]
  auditReason?: string
  /** File name of the private picture that proves the payment of the deposit. */
  registeredDepositVoucher?: string
  voucherAuditRemark?: string
  sentAt: number
}

export const merchantApplicationStatusTexts = {
  [merchantEntryStatus.sent]: '待审核',
  [merchantEntryStatus.accepted]: '已通过',
  [merchantEntryStatus.refused]: '未通过',
  [merchantEntryStatus.depositDue]: '待缴质保金',
  [merchantEntryStatus.voucherSent]: '凭证待审核',
  [merchantEntryStatus.voucherAccepted]: '凭证已通过',
  [merchantEntryStatus.voucherRefused]: '凭证未通过',
}

/**
 * Taken by position, so another order in `demoDocuments` would put wrong pictures and numbers into
 * the demo applications.
 */
const [front, back, licence] = demoDocuments

/**
 * `fields` comes last and overrides the defaults, such as the status `accepted`. Both mobile
 * numbers end in the last three digits of the member id, 013 for 10013.
 */
const demoMerchantApplication = (
  memberId: number,
  orgName: string,
  fields: Partial<MerchantApplication>,
): Omit<MerchantApplication, 'id'> => ({
  memberId,
  orgName,
  status: merchantEntryStatus.accepted,
  sentAt: now() - 90 * day,
  contractMobile: `13900000${String(memberId).slice(-3)}`,
  contractEmail: 'hello@example.com',
  businessLicenceUrl: licence.picture,
  businessLicenceNo: licence.reads!.registration_number!,
  uniCredit: licence.reads!.registration_number!,
  registeredDetailAddress: licence.reads!.address!,
  businessPeriodBegin: '2019-03-12 00:00:00',
  businessPeriodEnd: '2099-01-01 00:00:00',
  legalRepresentativeCertificateUrlPositive: front.picture,
  legalRepresentativeCertificateUrlBack: back.picture,
  legalRepresentativeName: front.reads!.name!,
  legalRepresentativeCertificateNo: front.reads!.number!,
  legalRepresentativeMobile: `13900000${String(memberId).slice(-3)}`,
  bankNo: '31050161364000001234',
  bankName: '中国建设银行',
  subBankName: '上海浦东分行',
  bankPayNum: '105290036005',
  bankProvinceName: '上海市',
  bankCityName: '上海市',
  bankAddress: [],
  ...fields,
})

export const merchantApplications = table<MerchantApplication>('merchantEntries', () =>
  [
    demoMerchantApplication(10013, '上海周末露营用品有限公司', { makerNum: '800000' }),
    demoMerchantApplication(10015, '杭州小手绘本有限公司', {
      makerNum: '800000',
      status: merchantEntryStatus.sent,
      sentAt: now() - day,
    }),
  ].map((entry, index) => ({ id: index + 1, ...entry })),
)

/**
 * Doesn't look at the status, so a refused application is found too. Undefined if the member
 * hasn't applied.
 */
export const merchantApplicationOf = (memberId: number) =>
  merchantApplications.find((entry) => entry.memberId === memberId)

export function applyAsMerchant(memberId: number, form: MerchantEntryForm) {
  const existing = merchantApplicationOf(memberId)
  // The form is spread first, so that it can't override the id, member, status or time. Nothing is
  // copied from the old row but its id, so an earlier `auditReason` is gone unless the form
  // contains one.
  const entry = {
    ...form,
    id: existing?.id ?? nextId(merchantApplications),
    memberId,
    status: merchantEntryStatus.sent,
    sentAt: now(),
  }
  // Puts a new object into the row's place, so code that still holds the old one doesn't see the
  // change.
  if (existing) merchantApplications[merchantApplications.indexOf(existing)] = entry
  else merchantApplications.push(entry)
}
