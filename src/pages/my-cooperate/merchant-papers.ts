/*
 * Holds the empty form of a company's application, the checks on its fields, and the conversion of
 * a scanned licence's term into dates. Contact data that the server sent masked is accepted as
 * long as it is unchanged, so that members needn't type it again.
 */
import type { CardAnalysis } from '@/api/maker'
import type { MerchantEntryApply, MerchantEntryForm } from '@/api/merchant-entry'
import { isMobileOrSaved } from '@/shop/papers/papers'

export type Papers = Required<MerchantEntryForm>

export const emptyPapers = (): Papers => ({
  orgName: '',
  contractMobile: '',
  contractEmail: '',
  businessLicenceUrl: '',
  businessLicenceNo: '',
  uniCredit: '',
  registeredDetailAddress: '',
  businessPeriodBegin: '',
  businessPeriodEnd: '',
  legalRepresentativeCertificateUrlPositive: '',
  legalRepresentativeCertificateUrlBack: '',
  legalRepresentativeName: '',
  legalRepresentativeCertificateNo: '',
  legalRepresentativeMobile: '',
  bankNo: '',
  bankName: '',
  subBankName: '',
  bankPayNum: '',
  bankProvinceName: '',
  bankCityName: '',
  bankAddress: [],
  otherLicenceUrl: '',
  makerNum: '',
})

const optionalFields = ['otherLicenceUrl', 'makerNum']
/**
 * This covers only whether fields are filled; `firstErrorOf` checks the format.
 */
export const isComplete = (papers: Papers) =>
  Object.entries(papers).every(([name, value]) => value || optionalFields.includes(name))

export function firstErrorOf(papers: Papers, saved?: Partial<MerchantEntryApply>) {
  if (!isMobileOrSaved(saved?.contractMobile, papers.contractMobile)) return '手机号码不正确'
  const isEmail = /^[\w.-]+@([a-z\d-]+\.)+[a-z\d]{2,6}$/i.test(papers.contractEmail)
  if (!isEmail && papers.contractEmail !== saved?.contractEmail) return '邮箱格式不正确'
  if (!isMobileOrSaved(saved?.legalRepresentativeMobile, papers.legalRepresentativeMobile))
    return '银行预留手机号码不正确'
  return ''
}

function findDate(text = '') {
  // One non-digit has to separate the parts, so both "2019年3月2日" and "2019-03-02" match. Without a
  // match, `year` is `undefined`, and so is the result.
  const [, year, month, day] = /(\d{4})\D(\d{1,2})\D(\d{1,2})/.exec(text) ?? []
  return year && `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')} 00:00:00`
}

/**
 * Returns the period in which a company may do business, as read from its licence. Returns `undefined` if the period
 * couldn't be read.
 */
export function businessPeriodOf({ business_term: term = '', found_date }: CardAnalysis) {
  const forEver = '长期'
  // A term of only "长期" names no beginning, so `found_date` is used. Otherwise "至" separates the
  // two dates; without it, `until` is `undefined` and no period is returned.
  const [from, until] = term === forEver ? [found_date, term] : term.split('至')
  const businessPeriodBegin = findDate(from)
  // A term without an end gets a date far ahead, since the result needs both dates.
  const businessPeriodEnd = until === forEver ? '2099-01-01 00:00:00' : findDate(until)
  return businessPeriodBegin && businessPeriodEnd ? { businessPeriodBegin, businessPeriodEnd } : undefined
}
