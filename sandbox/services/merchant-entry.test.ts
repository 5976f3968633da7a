/*
 * Takes a company's application through its whole course: sent, refused, corrected, approved, and
 * accepted after the deposit. The member's requests alternate with pressOperatorButton, which
 * plays the staff and acts on the application added last. The steps depend on each other, so their
 * order can't be changed.
 */
import { expect, test } from 'vitest'
import { app } from '../app'
import { logInMember, uploadDocument } from '../testing'
import { merchantApplications, demoDocuments } from '../world'

const servicePath = '/membra-web/frontapi/mycooperate'
/**
 * The order of `demoDocuments` matters. The fourth picture serves here as the proof of payment.
 */
const [front, back, licence, voucher] = demoDocuments.map(({ picture }) => picture)

const pressOperatorButton = (action: string) =>
  app.request(`/sandbox/merchants/${merchantApplications.at(-1)!.id}/${encodeURIComponent(action)}`, { method: 'POST' })

test('a company can correct its refused application, and is accepted once its deposit is paid', async () => {
  const shopper = await logInMember()
  const loadApplication = async () => (await shopper.get(`${servicePath}/apply/get`)).data
  const sendForm = async (path: string, form: object) => (await shopper.post(`${servicePath}/${path}`, form)).code
  expect(await loadApplication()).toBeNull()

  const form = {
    orgName: '上海满满生活用品有限公司',
    contractMobile: '13800000000',
    contractEmail: 'shop@example.com',
    businessLicenceUrl: await uploadDocument(shopper, licence),
    businessLicenceNo: '91310115MA1K4LUM0N',
    uniCredit: '91310115MA1K4LUM0N',
    registeredDetailAddress: '上海市浦东新区世纪大道100号',
    businessPeriodBegin: '2019-03-12 00:00:00',
    businessPeriodEnd: '2099-01-01 00:00:00',
    legalRepresentativeCertificateUrlPositive: await uploadDocument(shopper, front),
    legalRepresentativeCertificateUrlBack: await uploadDocument(shopper, back),
    legalRepresentativeName: '林小满',
    legalRepresentativeCertificateNo: '310115199605200028',
    legalRepresentativeMobile: '13800000000',
    bankNo: '31050161364000001234',
    bankName: '中国建设银行',
    subBankName: '上海浦东分行',
    bankPayNum: '105290036005',
    bankProvinceName: '上海市',
    bankCityName: '上海市',
    otherLicenceUrl: [await uploadDocument(shopper, back), await uploadDocument(shopper, licence)].join(),
  }
  // 800000 is the member's own number as a maker. Nobody can recommend themselves.
  expect(await sendForm('apply/add', { ...form, makerNum: '800000' })).toBe('1')
  const stranger = await logInMember('13900000000')
  // The licence is a stranger's upload, which the form must refuse although the rest of it is
  // right.
  const stolen = { ...form, businessLicenceUrl: await uploadDocument(stranger, licence) }
  expect(await sendForm('apply/add', stolen)).toBe('1')
  expect(await sendForm('apply/add', { ...form, makerNum: '800001' })).toBe('0')
  // A member who has an open application can't send another.
  expect(await sendForm('apply/add', form)).toBe('1')

  await pressOperatorButton('不通过')
  const refused = await loadApplication()
  expect(refused).toMatchObject({ status: 3, bankNo: '310****1234', makerNum: '800001' })
  // The form goes back as it was loaded, with hidden digits and links to the pictures. The new
  // name follows the spread so that it replaces the old one.
  expect(await sendForm('apply/update', { ...refused, orgName: '满满生活' })).toBe('0')
  // The full numbers must survive the update, although the form held only their masked forms, such
  // as 310****1234.
  expect(merchantApplications.at(-1)).toMatchObject({
    orgName: '满满生活',
    bankNo: form.bankNo,
    legalRepresentativeCertificateNo: form.legalRepresentativeCertificateNo,
  })
  // The field holds several links joined by commas, and both must outlast the update.
  expect((await loadApplication()).otherLicenceUrl.split(',')).toHaveLength(2)

  const proof = { id: refused.id, registeredDepositVoucher: await uploadDocument(shopper, voucher) }
  // Proof of payment is refused until the staff has approved the application and asked for the
  // deposit.
  expect(await sendForm('voucher/update', proof)).toBe('1')
  await pressOperatorButton('通过，待缴质保金')
  expect((await loadApplication()).registeredDeposit).toBeGreaterThan(0)
  expect(await sendForm('voucher/update', { id: refused.id, registeredDepositVoucher: '' })).toBe('1')
  expect(await sendForm('voucher/update', proof)).toBe('0')
  await pressOperatorButton('凭证不通过')
  expect((await loadApplication()).voucherAuditRemark).toBeTruthy()
  // Sends back the loaded application, whose picture link was saved before, and it is accepted
  // again after the staff's refusal.
  expect(await sendForm('voucher/update', { id: refused.id, ...(await loadApplication()) })).toBe('0')
  await pressOperatorButton('凭证通过')
  // Status 6 is reached only after the staff has approved the proof of payment too.
  expect((await loadApplication()).status).toBe(6)
})
