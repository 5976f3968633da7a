/*
 * Checks which fields a maker's application sends, when it counts as complete and which error it
 * reports first. Each test starts from a form with every text filled in, including fields of other
 * categories, and then changes only what matters to the case, so leftovers from another category
 * are part of what is tested.
 */
import { expect, test } from 'vitest'
import { emptyPapers, firstErrorOf, isComplete, papersToSend, type Papers } from './maker-papers'

/**
 * Returns an application with all fields filled in, as if the member had tried all three categories of makers, such as
 * companies.
 */
const filledApplication = (kind: Partial<Papers>) => {
  // Each empty text gets its own field name as its value, so idCardNo holds 'idCardNo' and a value
  // copied to a wrong field would show. Zeros and the empty array stay as they are.
  const texts = Object.entries(emptyPapers()).map(([field, value]) => [field, value === '' ? field : value])
  const numbers = { bankPhone: '13900000000', contactMobile: '13900000001' }
  return { ...(Object.fromEntries(texts) as Papers), ...numbers, ...kind }
}
const ofBusinesses = ['businessLicenceUrl', 'legalIdCard', 'legalBankNo']
const ofCompanies = ['companyBankNo', 'companySubBankName', 'companyBankProvince']

// Category 2 comes twice because only there accountType decides between bankUsername and the
// company account. In category 3 accountType is left out even though it is set.
test.each([
  [{ category: 1 }, ['bankUsername'], [...ofBusinesses, ...ofCompanies, 'accountType']],
  [{ category: 2, accountType: 2 }, ['bankUsername', 'accountType', ...ofBusinesses], ofCompanies],
  [{ category: 2, accountType: 1 }, ['accountType', ...ofBusinesses, ...ofCompanies], ['bankUsername']],
  [{ category: 3, accountType: 2 }, [...ofBusinesses, ...ofCompanies], ['bankUsername', 'accountType']],
])('a maker’s application with %o sends only the fields of its category', (kind, sent, left) => {
  const papers = papersToSend(filledApplication(kind))
  expect(Object.keys(papers)).toEqual(expect.arrayContaining(sent))
  expect(left.filter((field) => field in papers)).toEqual([])
  expect(papers).toMatchObject({ idCardNo: 'idCardNo', bankNo: 'bankNo', bankPhone: '13900000000' })
})

test('a maker’s application is complete when the fields of its category are filled in', () => {
  // The two blank fields don't matter to category 1, so the unchanged form is complete. The last
  // case switches to category 3, which needs both of them, and the same form becomes incomplete.
  const ofOne = filledApplication({ category: 1, businessLicenceUrl: '', companyBankPayNum: '' })
  const kinds: Partial<Papers>[] = [{}, { bankUsername: '' }, { regionCode: '' }, { category: 3 }]
  expect(kinds.map((kind) => isComplete({ ...ofOne, ...kind }))).toEqual([true, false, false, false])
})

test('a maker’s application shows its first error, and accepts masked numbers only if the server sent them', () => {
  const masked = { bankPhone: '139****0000', contactMobile: '139****0001' }
  const errorOf = (papers: Partial<Papers>, saved = {}) =>
    firstErrorOf(filledApplication({ category: 3, ...papers }), saved)
  // Each form here has two faults, so the result also fixes the order of the checks: contact
  // number, identity card, licence, bank number.
  expect(errorOf({ contactMobile: '1390000000', idCardNo: '' })).toBe('手机号码不正确')
  expect(errorOf({ idCardNo: '', businessLicenceNo: '' })).toBe('身份证正面上传不正确')
  expect(errorOf({ businessLicenceNo: '', bankPhone: '2' })).toBe('营业执照上传不正确')
  expect([errorOf(masked), errorOf(masked, masked)]).toEqual(['手机号码不正确', ''])
})
