import { logUnlessRefused } from '@/utils/failures'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { sendOnce } from '@/utils/sending'
import { getOwnRecord, rememberOwnRecord } from './requests'
import { merchantEntryStatus } from './codes/store'
import type { Amount, Area, CodeOf, Id } from './types'

/** Application of a company that wants to sell goods in the mall. */
export interface MerchantEntryForm {
  orgName: string
  contractMobile: string
  contractEmail: string
  businessLicenceUrl: string
  businessLicenceNo: string
  uniCredit: string
  registeredDetailAddress: string
  /** Start of the business licence's validity, as "YYYY-MM-DD HH:mm:ss". */
  businessPeriodBegin: string
  /**
   * End of the business licence's validity, as "YYYY-MM-DD HH:mm:ss". "2099-01-01 00:00:00" means that there is no end.
   */
  businessPeriodEnd: string
  legalRepresentativeCertificateUrlPositive: string
  legalRepresentativeCertificateUrlBack: string
  legalRepresentativeName: string
  legalRepresentativeCertificateNo: string
  /** Mobile number under which the bank knows the legal representative. */
  legalRepresentativeMobile: string
  /** Number of the company's bank account. */
  bankNo: string
  bankName: string
  subBankName: string
  /** Number that identifies the bank's branch among all banks. */
  bankPayNum: string
  bankProvinceName: string
  bankCityName: string
  /**
   * Province and city of the bank as they were chosen in the form. `bankProvinceName` and `bankCityName` contain the
   * same names.
   */
  bankAddress?: Area[]
  /** Urls of pictures of further licences, joined by ",". */
  otherLicenceUrl?: string
  /** Number (`makerNum`) of the maker who has invited the company. */
  makerNum?: string
}

export interface MerchantEntryApply extends MerchantEntryForm {
  id: Id
  status: CodeOf<typeof merchantEntryStatus>
  statusStr?: string
  /** Reason why the application was refused. */
  auditReason?: string
  /** Reason why the proof of the deposit was refused. */
  voucherAuditRemark?: string
  /** Deposit that the company has to pay. */
  registeredDeposit?: Amount
  /** Explanation of how to pay the deposit. */
  registeredDepositDesc?: string
  /** Bank to which the deposit is paid. */
  collectionBankName?: string
  /** Holder of the bank account to which the deposit is paid. */
  collectionBankUsername?: string
  /** Number of the bank account to which the deposit is paid. */
  collectionBankNo?: string
  /**
   * Url of the picture that proves the payment of the deposit. The app sends a single picture, but also shows several
   * whose urls are joined by ",".
   */
  registeredDepositVoucher?: string
}

const ownEntryUrl = '/membra-web/frontapi/mycooperate/apply/get'
const loadEntry = (reportRefusal?: typeof logUnlessRefused) =>
  getOwnRecord<MerchantEntryApply>(ownEntryUrl, reportRefusal)
/** Returns the member's application to sell goods in the mall. */
export const getByUserId = () => loadAfterChanges('merchantEntry', loadEntry)
const hasEntryStatus = async (...states: number[]) =>
  states.includes((await loadEntry(logUnlessRefused)).data?.status ?? 0)
const sendEntryForm = (path: string, data: MerchantEntryForm, options?: RequestOptions) =>
  sendOnce({
    name: 'merchant papers',
    content: data,
    record: 'merchantEntry',
    send: (limit) => minRequest.post(`/membra-web/frontapi/mycooperate/apply/${path}`, data, { ...options, ...limit }),
    find: () => hasEntryStatus(merchantEntryStatus.sent, merchantEntryStatus.accepted, merchantEntryStatus.depositDue),
  }).then(rememberOwnRecord(ownEntryUrl))
/** Sends the member's first application to sell goods in the mall. */
export const addOrUpdate = (data: MerchantEntryForm) => sendEntryForm('add', data)
/** Sends a corrected application to sell goods in the mall, after a refusal. */
export const update = (data: MerchantEntryForm & { id: Id }) => sendEntryForm('update', data, { noFormHasValue: true })
/** Sends the picture that proves the payment of the deposit. */
export const registeredDepositVoucherUpload = (data: { id: Id; registeredDepositVoucher: string }) =>
  sendOnce({
    name: 'deposit voucher',
    content: data,
    record: 'merchantEntry',
    send: (options) => minRequest.post('/membra-web/frontapi/mycooperate/voucher/update', data, options),
    find: () => hasEntryStatus(merchantEntryStatus.voucherSent, merchantEntryStatus.voucherAccepted),
    earlierMessage: '您上次的凭证已提交',
  })
