import { expect, test } from 'vitest'
import { emptyPapers, faultOf, isComplete, termOf } from './merchant-papers'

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
])('a licence for %s', (business_term, found_date, begin, end) => {
  expect(termOf({ business_term, found_date })).toEqual({
    businessPeriodBegin: `${begin} 00:00:00`,
    businessPeriodEnd: `${end} 00:00:00`,
  })
})
test.each([{}, { business_term: '长期' }, { business_term: '2019年03月12日' }])(
  'no term is made up from %o',
  (said) => {
    expect(termOf(said)).toBeUndefined()
  },
)

test('further certificates and a code may be left out, the rest not', () => {
  const without = (name: string) => isComplete({ ...filled, [name]: '' })
  expect(['otherLicenceUrl', 'makerNum', 'legalRepresentativeCertificateUrlBack', 'uniCredit'].map(without)).toEqual([
    true,
    true,
    false,
    false,
  ])
})

test('the first fault is told, and what came back masked is none', () => {
  expect(faultOf(filled)).toBe('')
  expect(faultOf({ ...filled, contractEmail: 'shop@lumeno', legalRepresentativeMobile: '2' })).toBe('邮箱格式不正确')
  const masked = {
    contractMobile: '139****0000',
    contractEmail: 'sh***@lumeno.example.cn',
    legalRepresentativeMobile: '139****0001',
  }
  for (const [name, fault] of Object.entries({
    contractMobile: '手机号码不正确',
    contractEmail: '邮箱格式不正确',
    legalRepresentativeMobile: '银行预留手机号码不正确',
  }))
    expect(faultOf({ ...filled, ...masked }, { ...masked, [name]: undefined })).toBe(fault)
  expect(faultOf({ ...filled, ...masked }, masked)).toBe('')
})
