import { expect, test } from 'vitest'
import { app } from '../app'
import { member, storePaper } from '../testing'
import { merchantEntries, testCards } from '../world'

const service = '/membra-web/frontapi/mycooperate'
const [front, back, licence, voucher] = testCards.map(({ picture }) => picture)

const staff = (action: string) =>
  app.request(`/sandbox/merchants/${merchantEntries.at(-1)!.id}/${encodeURIComponent(action)}`, { method: 'POST' })

test('a company can correct its refused application, and is accepted once its deposit is paid', async () => {
  const shopper = await member()
  const read = async () => (await shopper.get(`${service}/apply/get`)).data
  const send = async (path: string, form: object) => (await shopper.post(`${service}/${path}`, form)).code
  expect(await read()).toBeNull()

  const form = {
    orgName: '上海满满生活用品有限公司',
    contractMobile: '13800000000',
    contractEmail: 'shop@example.com',
    businessLicenceUrl: await storePaper(shopper, licence),
    businessLicenceNo: '91310115MA1K4LUM0N',
    uniCredit: '91310115MA1K4LUM0N',
    registeredDetailAddress: '上海市浦东新区世纪大道100号',
    businessPeriodBegin: '2019-03-12 00:00:00',
    businessPeriodEnd: '2099-01-01 00:00:00',
    legalRepresentativeCertificateUrlPositive: await storePaper(shopper, front),
    legalRepresentativeCertificateUrlBack: await storePaper(shopper, back),
    legalRepresentativeName: '林小满',
    legalRepresentativeCertificateNo: '310115199605200028',
    legalRepresentativeMobile: '13800000000',
    bankNo: '31050161364000001234',
    bankName: '中国建设银行',
    subBankName: '上海浦东分行',
    bankPayNum: '105290036005',
    bankProvinceName: '上海市',
    bankCityName: '上海市',
    otherLicenceUrl: [await storePaper(shopper, back), await storePaper(shopper, licence)].join(),
  }
  // 800000 is the member's own number, and nobody can recommend themselves.
  expect(await send('apply/add', { ...form, makerNum: '800000' })).toBe('1')
  const stranger = await member('13900000000')
  const stolen = { ...form, businessLicenceUrl: await storePaper(stranger, licence) }
  expect(await send('apply/add', stolen)).toBe('1')
  expect(await send('apply/add', { ...form, makerNum: '800001' })).toBe('0')
  expect(await send('apply/add', form)).toBe('1')

  await staff('不通过')
  const refused = await read()
  expect(refused).toMatchObject({ status: 3, bankNo: '310****1234', makerNum: '800001' })
  expect(await send('apply/update', { ...refused, orgName: '满满生活' })).toBe('0')
  expect(merchantEntries.at(-1)).toMatchObject({
    orgName: '满满生活',
    bankNo: form.bankNo,
    legalRepresentativeCertificateNo: form.legalRepresentativeCertificateNo,
  })
  expect((await read()).otherLicenceUrl.split(',')).toHaveLength(2)

  const proof = { id: refused.id, registeredDepositVoucher: await storePaper(shopper, voucher) }
  expect(await send('voucher/update', proof)).toBe('1')
  await staff('通过，待缴质保金')
  expect((await read()).registeredDeposit).toBeGreaterThan(0)
  expect(await send('voucher/update', { id: refused.id, registeredDepositVoucher: '' })).toBe('1')
  expect(await send('voucher/update', proof)).toBe('0')
  await staff('凭证不通过')
  expect((await read()).voucherAuditRemark).toBeTruthy()
  expect(await send('voucher/update', { id: refused.id, ...(await read()) })).toBe('0')
  await staff('凭证通过')
  expect((await read()).status).toBe(6)
})
