import { noteFailure } from '@/utils/failures'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { getOwn, noteOwn } from './ask'
import { entryStatus } from './codes/store'
import type { Amount, Area, CodeOf, Id } from './types'

/** A company's wish to sell here. */
export interface MerchantEntryForm {
  orgName: string
  contractMobile: string
  contractEmail: string
  businessLicenceUrl: string
  businessLicenceNo: string
  uniCredit: string
  registeredDetailAddress: string
  /** "YYYY-MM-DD HH:mm:ss"; an open end is "2099-01-01 00:00:00". */
  businessPeriodBegin: string
  businessPeriodEnd: string
  legalRepresentativeCertificateUrlPositive: string
  legalRepresentativeCertificateUrlBack: string
  legalRepresentativeName: string
  legalRepresentativeCertificateNo: string
  /** The one that the bank knows. */
  legalRepresentativeMobile: string
  /** The company's account. */
  bankNo: string
  bankName: string
  subBankName: string
  /** The branch's number among all banks. */
  bankPayNum: string
  bankProvinceName: string
  bankCityName: string
  /** The same province and city, as they were chosen. */
  bankAddress?: Area[]
  /** Picture addresses joined by ",". */
  otherLicenceUrl?: string
  /** The code of the maker who has invited them. */
  makerNum?: string
}

export interface MerchantEntryApply extends MerchantEntryForm {
  id: Id
  status: CodeOf<typeof entryStatus>
  statusStr?: string
  /** Why the papers were refused, and why the voucher. */
  auditReason?: string
  voucherAuditRemark?: string
  /** What is to be paid, and how. */
  registeredDeposit?: Amount
  registeredDepositDesc?: string
  /** Where the deposit is paid to. */
  collectionBankName?: string
  collectionBankUsername?: string
  collectionBankNo?: string
  /** Picture addresses joined by ",". */
  registeredDepositVoucher?: string
}

const ownEntry = '/membra-web/frontapi/mycooperate/apply/get'
/** The member's application to sell here. */
export const getByUserId = (end?: typeof noteFailure) => getOwn<MerchantEntryApply>(ownEntry, end)
const isAt = async (...states: number[]) => states.includes((await getByUserId(noteFailure)).data?.status ?? 0)
const apply = (path: string, data: MerchantEntryForm, options?: RequestOptions) =>
  sendOnce({
    name: 'merchant papers',
    send: () => minRequest.post(`/membra-web/frontapi/mycooperate/apply/${path}`, data, options),
    find: () => isAt(entryStatus.sent, entryStatus.accepted, entryStatus.depositDue),
  }).then(noteOwn(ownEntry))
/** Sends the first application. */
export const addOrUpdate = (data: MerchantEntryForm) => apply('add', data)
/** Sends it again, changed. */
export const update = (data: MerchantEntryForm & { id: Id }) => apply('update', data, { noFormHasValue: true })
/** Proves that the deposit was paid. */
export const registeredDepositVoucherUpload = (data: { id: Id; registeredDepositVoucher: string }) =>
  sendOnce({
    name: 'deposit voucher',
    send: () => minRequest.post('/membra-web/frontapi/mycooperate/voucher/update', data),
    find: () => isAt(entryStatus.voucherSent, entryStatus.voucherAccepted),
  })
