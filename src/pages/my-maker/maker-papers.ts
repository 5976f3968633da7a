/*
 * Holds the blank form of a maker's application and the rules that depend on its category: which
 * fields are needed, which error comes first and which fields are sent. Completeness and the sent
 * data share the same two conditions, isBusiness and hasCompanyAccount, so a change to either
 * moves both together. The functions take the whole form, which may still hold values of a
 * category chosen earlier, and leave it unchanged.
 */
import { makerKinds, payeeTypes } from '@/api/codes/earning'
import type { MakerApplyForm, MakerApplyInfo, MakerLegalFields } from '@/api/maker'
import { isMobileOrSaved } from '@/shop/papers/papers'

export const makerKindOptions = [
  { value: makerKinds.person, name: '个人' },
  { value: makerKinds.soleTrader, name: '个体工商户' },
  { value: makerKinds.company, name: '企业' },
]
export const payeeTypeOptions = [
  { value: payeeTypes.company, name: '对公' },
  { value: payeeTypes.owner, name: '对私' },
]

/**
 * Required makes optional fields mandatory, so a field added to MakerApplyForm doesn't compile
 * until emptyPapers lists it too.
 */
export type Papers = Required<MakerApplyForm>

/**
 * A function rather than a constant, so that each form gets its own object and its own
 * companyBankAddress array. The zeros mean that nothing is chosen yet: isComplete treats them as
 * missing.
 */
export const emptyPapers = (): Papers => ({
  category: 0,
  accountType: 0,
  idCardFrontUrl: '',
  idCardBackUrl: '',
  idCardNo: '',
  idCardName: '',
  businessLicenceUrl: '',
  businessLicenceNo: '',
  uniCredit: '',
  businessAddress: '',
  mainCompanyName: '',
  bankUsername: '',
  bankNo: '',
  bankName: '',
  companySubBankName: '',
  companyBankPayNum: '',
  companyBankProvince: '',
  companyBankCity: '',
  companyBankAddress: [],
  bankPhone: '',
  contactName: '',
  contactMobile: '',
  provinceCode: '',
  provinceName: '',
  cityCode: '',
  cityName: '',
  regionCode: '',
  regionName: '',
  detailAddress: '',
})

export const isBusiness = ({ category }: Papers) =>
  category === makerKinds.soleTrader || category === makerKinds.company
/**
 * Whether a maker gets the commission paid to a company account. This is always so for companies, while sole traders
 * can choose.
 */
export const hasCompanyAccount = ({ category, accountType }: Papers) =>
  category === makerKinds.company || (category === makerKinds.soleTrader && accountType === payeeTypes.company)

/**
 * The number and name of the identity card are not in this list; firstErrorOf checks them and has
 * a message for them.
 */
const alwaysNeededFields = [
  'category',
  'idCardFrontUrl',
  'idCardBackUrl',
  'bankNo',
  'bankName',
  'bankPhone',
  'contactName',
  'contactMobile',
  'provinceCode',
  'provinceName',
  'cityCode',
  'cityName',
  'regionCode',
  'regionName',
  'detailAddress',
] as const satisfies (keyof Papers)[]

/**
 * Looks only at whether fields are filled in; the format of the mobile numbers is left to
 * firstErrorOf. A sole trader with a company account needs the 15 common fields, the licence
 * picture, accountType and two bank fields, 19 in all.
 */
export function isComplete(papers: Papers) {
  const needed: (keyof Papers)[] = [...alwaysNeededFields]
  if (isBusiness(papers)) needed.push('businessLicenceUrl')
  // While accountType is still 0, hasCompanyAccount is false for a sole trader, so bankUsername is
  // asked for as well until the company account is chosen.
  if (papers.category === makerKinds.soleTrader) needed.push('accountType')
  if (hasCompanyAccount(papers)) needed.push('companySubBankName', 'companyBankPayNum')
  else needed.push('bankUsername')
  // Tests for truthy values, so '' and 0 count as missing. An empty array would pass, so
  // companyBankAddress could not be checked this way.
  return needed.every((field) => papers[field])
}

/**
 * Mobile numbers of the saved application. The server returns them masked, and accepts the masked numbers back if they
 * haven't changed.
 */
type SavedNumbers = Partial<Pick<MakerApplyInfo, 'bankPhone' | 'contactMobile'>>

/**
 * Returns only the first problem, or '' if there is none, so the order of the lines decides what
 * the member sees. Without `saved`, a masked number such as 139****0000 is an error.
 */
export function firstErrorOf(papers: Papers, saved: SavedNumbers = {}) {
  if (!isMobileOrSaved(saved.contactMobile, papers.contactMobile)) return '手机号码不正确'
  if (!papers.idCardName || !papers.idCardNo) return '身份证正面上传不正确'
  if (isBusiness(papers) && !papers.businessLicenceNo) return '营业执照上传不正确'
  return isMobileOrSaved(saved.bankPhone, papers.bankPhone) ? '' : '银行预留手机号码不正确'
}

/**
 * Returns an application to become a maker, with only those fields that belong to the chosen category of makers, such
 * as companies.
 */
export function papersToSend(papers: Papers): MakerApplyForm & MakerLegalFields {
  // Takes out the fields that depend on the category; `person` keeps the rest, which is sent for
  // every category. A new form field therefore always goes out unless it is named here.
  const {
    accountType,
    businessLicenceUrl,
    businessLicenceNo,
    uniCredit,
    businessAddress,
    mainCompanyName,
    bankUsername,
    companySubBankName,
    companyBankPayNum,
    companyBankProvince,
    companyBankCity,
    companyBankAddress,
    ...person
  } = papers
  const { idCardName, idCardNo, bankName, bankNo, bankPhone, category } = person
  // Spreading false adds no keys, so fields of other categories are absent rather than empty. The
  // legal and company fields are copies: for a company, bankNo is sent as bankNo, legalBankNo and
  // companyBankNo.
  return {
    ...person,
    ...(category === makerKinds.soleTrader && { accountType }),
    ...(isBusiness(papers) && {
      businessLicenceUrl,
      businessLicenceNo,
      uniCredit,
      businessAddress,
      mainCompanyName,
      legalName: idCardName,
      legalPhone: bankPhone,
      legalIdCard: idCardNo,
      legalBankNo: bankNo,
      legalBankName: bankName,
      legalBankPhone: bankPhone,
    }),
    ...(hasCompanyAccount(papers)
      ? {
          companySubBankName,
          companyBankPayNum,
          companyBankProvince,
          companyBankCity,
          companyBankAddress,
          companyBankNo: bankNo,
          companyBankName: bankName,
        }
      : { bankUsername }),
  }
}
