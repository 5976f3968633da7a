import type { Page } from '@playwright/test'
import {
  sendAnyRequest,
  expect,
  holdRequests,
  loseResponse,
  newMobileNumber,
  recordToasts,
  pageNamed,
  namesOfOpenPages,
  test,
  topPageName,
} from '../shopper'

const payDigits = '730519'

async function typeDigits(page: Page, digits: string) {
  // The page before may still be sliding out with its own keyboard, so the last keyboard is used.
  const keyboard = page.locator('.number-keyboard:visible').last()
  for (const digit of digits) await keyboard.getByText(digit, { exact: true }).tap()
}

/** Returns the page's address and the local storage. Both remain when the page is closed. */
const urlAndStorageOf = (page: Page) => page.evaluate(() => location.href + JSON.stringify({ ...localStorage }))

test('a payment password can be set after an SMS code, and isn’t stored on the phone', async ({ page, sandbox }) => {
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile })
  await page.goto('/#/my-pay/set')
  await page.getByText('未设置').tap()
  await page.getByText('手机短信认证').tap()
  const toasts = await recordToasts(page)
  await page.getByText('获取验证码').tap()
  await expect.poll(toasts).toContain('验证码发送成功')
  await page.getByPlaceholder('请输入短信验证码').fill(await sandbox.codeFor(mobile))
  await page.getByRole('button', { name: '确定' }).tap()

  await expect(page.getByText('请输入6位数支付密码')).toBeVisible()
  await typeDigits(page, payDigits)
  await expect(page.getByText('请再次输入6位数支付密码')).toBeVisible()
  expect(await urlAndStorageOf(page)).not.toContain(payDigits)
  await typeDigits(page, '730518')
  await expect.poll(toasts).toContain('两次输入密码不一致')
  await page.locator('.number-keyboard:visible').getByLabel('删除').tap()
  const path = '/membra-web/frontapi/member/password/pay/update'
  const sentRequest = page.waitForRequest((request) => request.url().includes(path))
  await loseResponse(page, path)
  await typeDigits(page, '9')

  await page.getByRole('button', { name: '确定' }).tap()
  await expect(pageNamed(page, 'UserSetting')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'MyPaySet', 'UserSetting'])
  expect(await sandbox.requests(path)).toHaveLength(1)
  const saved = await sentRequest
  const { identification } = saved.postDataJSON()
  expect(identification).toBeTruthy()
  expect(saved.postData()).not.toContain(payDigits)
  expect(await urlAndStorageOf(page)).not.toMatch(new RegExp(`${payDigits}|${identification}`))

  await page.goto('/#/my-pay/set')
  await expect(page.getByText('已设置')).toBeVisible()
})

test('the payment password can be changed even if the app can’t load whether there is one', async ({
  page,
  sandbox,
}) => {
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile })
  await sandbox.planResponse({
    path: '/crm-web/frontapi/member/password/pay/get',
    reply: { code: '1', message: '系统繁忙' },
  })
  await page.goto('/#/my-pay/set')
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await page.getByText('支付密码', { exact: true }).tap()
  await page.getByText('手机短信认证').tap()
  await page.getByText('获取验证码').tap()
  await page.getByPlaceholder('请输入短信验证码').fill(await sandbox.codeFor(mobile))
  await page.getByRole('button', { name: '确定' }).tap()
  await page.getByText('修改6位数字支付密码').tap()
  await expect.poll(() => topPageName(page)).toBe('UserAuthPay')
})

test('a bank card is unbound by the payment password, unless the sheet is closed during the check', async ({
  page,
  sandbox,
}) => {
  const cards = '/membra-web/frontapi/mybankcard/card'
  const refusal = { code: '1', message: '系统繁忙' }
  const responses = {
    '/crm-web/frontapi/member/info/get': refusal,
    '/crm-web/frontapi/member/password/pay/get': refusal,
    [`${cards}/get`]: { code: '0', data: { id: 9, bankName: '招商银行', bankCardNo: '************1234' } },
    '/membra-web/frontapi/verifi/password/pay/login/get': { code: '0', data: 'ticket' },
    [`${cards}/delete`]: { code: '0' },
  }
  for (const [path, reply] of Object.entries(responses)) await sandbox.planResponse({ path, reply, times: 20 })
  await sandbox.logIn(page)
  await page.goto('/#/my-bank-card/detail?id=9')
  const unbindAndEnterDigits = async () => {
    await page.getByRole('button', { name: '解除绑定' }).tap()
    await page.getByRole('button', { name: '确认' }).tap()
    await typeDigits(page, payDigits)
  }
  // Closes the sheet while the server is checking the password. The card must then not be deleted.
  for (const close of [() => page.goBack(), () => page.keyboard.press('Escape')]) {
    const respond = await holdRequests(page, 'verifi/password/pay/login')
    const request = page.waitForRequest(/pay\/login/)
    await unbindAndEnterDigits()
    await request
    await close()
    const checked = page.waitForResponse(/pay\/login/)
    respond()
    await checked
    await sendAnyRequest(page)
    expect(await sandbox.requests(`${cards}/delete`)).toEqual([])
  }

  await unbindAndEnterDigits()
  await expect(page.getByText('解绑成功')).toBeVisible()
  expect((await sandbox.requests(`${cards}/delete`))[0].body.userId).toBeTruthy()
})

test('a link to the success page neither shows the link’s text nor logs the member out', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/user/set-success?subTxt=您的账户已冻结&backUrl=UserLogin')
  await expect(pageNamed(page, 'Mine')).toBeVisible()
  await expect(page.getByText('您的账户已冻结')).toHaveCount(0)
  await page.waitForTimeout(3500)
  expect(await page.evaluate(() => window.$utils.minCache.get('ut'))).toBeTruthy()
})
