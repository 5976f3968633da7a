/*
 * Covers a company's application to sell in the shop, from the photographed papers to the proof of
 * its deposit. The first test sends a real application and has it approved through the sandbox's
 * staff page, so each step depends on the one before. The other two replace the stored application
 * with planned answers, which puts the form straight into a given status. They check when a
 * referral code from a link may enter the form, and what remains visible when loading fails.
 */
import { expect, loseResponse, openApp, openPage, pageNamed, test } from '../shopper'
import { uploadDocument } from './upload-document'

test('a company can apply to sell in the shop with photographed papers, and prove that it has paid its deposit', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-cooperate-index?makerNum=800001')
  const form = pageNamed(page, 'MyCooperateIndex')
  const upload = (button: string, card: string) => uploadDocument(page, form, button, card)
  await expect(form.getByPlaceholder('请输入推荐码')).toHaveValue('800001')

  await upload('上传照片', '营业执照')
  await expect(form.getByText('统一社会信用代码:91310115MA1K4LUM0N')).toBeVisible()
  await upload('上传正面', '身份证正面')
  await expect(form.getByText('法人身份证号:310115199605200028')).toBeVisible()
  await upload('上传反面', '身份证反面')
  // The time in the name makes the company unique, which the search in the staff page below
  // depends on.
  const company = `满满生活${Date.now()}`
  const texts = {
    企业名称: company,
    手机号码: '13800000000',
    邮箱地址: 'shop@example.com',
    对公账户银行卡: '31050161364000001234',
    对公账户银行支行: '浦东分行',
    银行支付行号: '105290036005',
    银行预留手机号: '13800000000',
  }
  // Each key completes a placeholder: 邮箱地址 fills the field 请输入邮箱地址.
  for (const [field, text] of Object.entries(texts)) await form.getByPlaceholder(`请输入${field}`).fill(text)
  await form.getByText('请输入对公账户所属银行').tap()
  await page.getByRole('option', { name: '招商银行' }).tap()
  await form.getByText('请选择对公账户开户省市').tap()
  for (const name of ['江苏省', '南京市'])
    await page.locator('.address-picker__page:not([inert])').getByText(name, { exact: true }).tap()

  const send = form.getByRole('button', { name: '提交申请' })
  await expect(send).toBeDisabled()
  await form.getByRole('checkbox').tap()
  // The answer to the application gets lost and the button is tapped twice. The success page must
  // still open, and the server must have received one application.
  await loseResponse(page, '/mycooperate/apply/add')
  await send.dblclick()
  await pageNamed(page, 'MyCooperateSuccess').getByRole('button', { name: '确认' }).tap()
  const requests = await sandbox.requests('/membra-web/frontapi/mycooperate/apply/add')
  expect(requests).toHaveLength(1)
  const numbers = { legalRepresentativeCertificateNo: '310115199605200028', bankNo: '31050161364000001234' }
  expect(requests[0].body).toMatchObject(numbers)

  const staff = await (await page.request.get('/sandbox/')).text()
  // The pattern [^] also matches line breaks, and the lazy repeat stops at the first merchant link
  // after the company's name. That link belongs to this company, and its digits are the id.
  const [, id] = new RegExp(`${company}[^]*?/sandbox/merchants/(\\d+)/`).exec(staff)!
  await sandbox.press('merchants', id, '通过，待缴质保金')
  await page.goto('/#/my-cooperate-index')
  await form.getByRole('button', { name: '提交凭证' }).tap()
  const voucher = page.getByRole('dialog', { name: '提交凭证' })
  await expect(voucher.getByText('20000.00元')).toBeVisible()
  await uploadDocument(page, voucher, '上传照片', '银行卡')
  await expect(voucher.getByRole('button', { name: '删除' })).toBeVisible()
  // The answer to the voucher is lost as well, but the form must move on to the status of a
  // voucher under review.
  await loseResponse(page, '/mycooperate/voucher/update')
  await voucher.getByRole('button', { name: '提交凭证' }).tap()
  await expect(form.getByText('质保金缴纳凭证审核中')).toBeVisible()
})

test('an approved application doesn’t take a referral code from a link, and stays when it fails to reload', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const apply = '/membra-web/frontapi/mycooperate/apply/get'
  // The two answers for this path are used in order: the first load gets an approved application,
  // and the reload after the voucher gets an error.
  await sandbox.planResponse({ path: apply, reply: { code: '0', data: { id: 7, status: 4, orgName: '满满生活' } } })
  await sandbox.planResponse({ path: apply, reply: { code: '1', message: '系统繁忙' } })
  await sandbox.planResponse({ path: '/membra-web/frontapi/mycooperate/voucher/update', reply: { code: '0' } })
  await page.goto('/#/my-cooperate-index?makerNum=800001')
  const form = pageNamed(page, 'MyCooperateIndex')
  await form.getByRole('button', { name: '提交凭证' }).tap()
  const voucher = page.getByRole('dialog', { name: '提交凭证' })
  await uploadDocument(page, voucher, '上传照片', '银行卡')
  await voucher.getByRole('button', { name: '提交凭证' }).tap()
  // Waiting for the second request makes sure that the reload has been attempted. Without it, the
  // checks below could pass on the state from before the failure.
  await expect.poll(() => sandbox.requests(apply)).toHaveLength(2)
  await expect(voucher).toBeHidden()
  await expect(form.getByText('已审核通过，请及时缴纳质保金')).toBeVisible()
  await expect(form).not.toContainText('800001')
})

test('a refused application takes the referral code from a link, and one that is under review doesn’t', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  const path = '/membra-web/frontapi/mycooperate/apply/get'
  const form = pageNamed(page, 'MyCooperateIndex')
  const code = form.getByPlaceholder('请输入推荐码')
  const openMerchantForm = () => openPage(page, 'MyCooperateIndex', { makerNum: '800001' })

  // Status 3 is the refused application. It can be sent again, so the code from the link is filled
  // in and stays editable.
  await sandbox.planResponse({ path, reply: { code: '0', data: { id: 7, status: 3, orgName: '满满生活' } } })
  await openMerchantForm()
  await expect(code).toHaveValue('800001')
  await expect(code).toBeEditable()
  await page.goBack()

  const underReview = { path, reply: { code: '0', data: { id: 7, status: 1, orgName: '满满生活' } } }
  // The error is planned ahead of the application under review, so opening the form fails and the
  // retry receives status 1. In between, the form must stay hidden, as an empty one would suggest
  // that no application exists.
  await sandbox.planResponse({ path, reply: { code: '1', message: '系统繁忙' } })
  await sandbox.planResponse(underReview)
  await openMerchantForm()
  await expect(form.getByText('系统繁忙')).toBeVisible()
  await expect(form.getByPlaceholder('请输入企业名称')).toBeHidden()
  await form.getByRole('button', { name: '重试' }).tap()
  await expect(form.getByText('正在审核中')).toBeVisible()
  await expect(form).not.toContainText('800001')
})
