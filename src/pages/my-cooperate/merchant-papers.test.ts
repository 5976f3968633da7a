/*
 * Tests the checks on a company's application and the reading of dates from a scanned licence. The
 * form cases start from `filled`, a form without errors, and change only the fields at issue, so
 * that a result can be traced to them.
 */
import { expect, test } from 'vitest'
import { emptyPapers, firstErrorOf, isComplete, businessPeriodOf } from './merchant-papers'

/**
 * Each empty text field gets its own name as its value, and `bankAddress` keeps its array. The
 * phone numbers and the email are then replaced by valid ones, since `firstErrorOf` checks their
 * format.
 */
const filled = {
  ...emptyPapers(),
  ...Object.fromEntries(Object.entries(emptyPapers()).map(([name, value]) => [name, value === '' ? name : value])),
  contractMobile: '13900000000',
  contractEmail: 'shop@lumeno.example.cn',
  legalRepresentativeMobile: '13900000001',
}

test.each([
  ['长期', '2019年03月12日', '2019-03-12', '2099-01-01'],
  ['2019年03月12日至2039年03月11日', undefined, '2019-03-12', '2039-03-11'],
  ['2019年3月2日至长期', undefined, '2019-03-02', '2099-01-01'],
  ['2019-03-12至2039-03-11', undefined, '2019-03-12', '2039-03-11'],
])('the validity period of a business licence is read from %s', (business_term, found_date, begin, end) => {
  expect(businessPeriodOf({ business_term, found_date })).toEqual({
    businessPeriodBegin: `${begin} 00:00:00`,
    businessPeriodEnd: `${end} 00:00:00`,
  })
})
// The first case has no dates at all, the second lacks `found_date` for the beginning, and the
// third has no end.
test.each([{}, { business_term: '长期' }, { business_term: '2019年03月12日' }])(
  'no validity period is read from an incomplete business licence: %o',
  (scanned) => {
    expect(businessPeriodOf(scanned)).toBeUndefined()
  },
)

test('a company’s application is complete without further certificates and a maker’s number, but not without other fields', () => {
  const isCompleteWithout = (name: string) => isComplete({ ...filled, [name]: '' })
  expect(
    ['otherLicenceUrl', 'makerNum', 'legalRepresentativeCertificateUrlBack', 'uniCredit'].map(isCompleteWithout),
  ).toEqual([true, true, false, false])
})

test('a company’s application shows its first error, and accepts masked values only if the server sent them', () => {
  expect(firstErrorOf(filled)).toBe('')
  // Both the email and the second phone number are wrong, but the email is checked first.
  expect(firstErrorOf({ ...filled, contractEmail: 'shop@lumeno', legalRepresentativeMobile: '2' })).toBe(
    '邮箱格式不正确',
  )
  const masked = {
    contractMobile: '139****0000',
    contractEmail: 'sh***@lumeno.example.cn',
    legalRepresentativeMobile: '139****0001',
  }
  // Each round leaves out one saved value, so the masked text in that field counts as typed and is
  // refused.
  for (const [name, fault] of Object.entries({
    contractMobile: '手机号码不正确',
    contractEmail: '邮箱格式不正确',
    legalRepresentativeMobile: '银行预留手机号码不正确',
  }))
    expect(firstErrorOf({ ...filled, ...masked }, { ...masked, [name]: undefined })).toBe(fault)
  expect(firstErrorOf({ ...filled, ...masked }, masked)).toBe('')
})
