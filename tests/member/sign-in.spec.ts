/*
 * Walks through the ways to log in and register: by SMS code, in one tap with the carrier's code,
 * by WeChat and by password. Many tests open an address that needs a login, go one of these ways,
 * and let expectOrderList check that the shopper lands on that page with its query intact.
 * Failures are set up in the sandbox or by page.route before the step that meets them. A test that
 * needs a second, fresh start clears the stored data and passes through about:blank, because a
 * change after the # alone doesn't load the app again.
 */
import type { Locator, Page } from '@playwright/test'
import { codeScene } from '@/api/codes/member'
import {
  expect,
  holdRequests,
  logInByPassword,
  loseRequest,
  newMobileNumber,
  recordToasts,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  test,
} from '../shopper'

/**
 * Takes a page or a part of it. If several open pages have a checkbox, pass the one page that is
 * meant, since a tap needs a single match.
 */
const acceptTerms = (page: Page | Locator) => page.getByRole('checkbox').tap()

/**
 * Address of the page that needs the login. Its query contains names that the login page uses as well. The login page
 * must not take these values for its own.
 */
const orders = '/#/my-order/list?status=1060&type=8&scene=3'
const expectOrderList = async (page: Page) => {
  await expect(pageNamed(page, 'MyOrderList')).toBeVisible()
  expect(await topPageQuery(page)).toMatchObject({ status: '1060', type: '8', scene: '3' })
  // The exact list proves that the login pages have been taken out of the history, so that going
  // back doesn't lead to them.
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'MyOrderList'])
}

test('a newcomer logs in by an SMS code and comes to the page that needs the login', async ({ page, sandbox }) => {
  const mobile = `135${String(Date.now()).slice(-8)}`
  await page.goto(`${orders}&makerNum=800000`)
  await page.getByPlaceholder('请输入您的手机号').fill(mobile)
  await acceptTerms(page)
  await page.getByRole('button', { name: '获取验证码' }).tap()
  const code = page.getByLabel('6位验证码')
  await expect(code).toBeFocused()
  expect(page.url()).not.toContain(mobile)
  // Has to be armed before the code is filled in, because the sixth digit sends the login without
  // a tap on a button.
  await loseRequest(page, '/login/captchas/update')
  await code.fill(await sandbox.codeFor(mobile))
  await expectOrderList(page)
  expect(JSON.stringify(await sandbox.requests('/membra-web/frontapi/login/captchas/update'))).not.toContain(mobile)
  await page.goBack()
  await expect.poll(() => namesOfOpenPages(page)).toHaveLength(1)
})

test('a newcomer with a maker’s link becomes the maker’s customer, by an SMS code or in one tap', async ({
  page,
  sandbox,
}) => {
  const followMakerLink = async () => {
    await page.goto('/#/product/detail?mpId=1501020300&makerNum=800000')
    // The number is stored some time after the page opens. Leaving for the address page before
    // that could lose it, and the login form would then have nothing to fill in.
    await expect.poll(() => page.evaluate(() => (window as any).$utils.minCache.get('makerNum'))).toBe('800000')
    await page.goto('/#/my-address')
    await page.getByRole('button', { name: '验证码登录' }).tap()
    await expect(page.getByPlaceholder('请输入推荐码(可不填)')).toHaveValue('800000')
  }
  const expectMakerCustomer = async () => {
    await expect(pageNamed(page, 'MyAddress')).toBeVisible()
    // Asks the server through the app's own request function, so the call runs as the member who
    // has just logged in. The mobile number comes from the app's cache, which the login has
    // filled.
    const response = await page.evaluate(() => {
      const { minCache, minRequest } = (window as any).$utils
      return minRequest.post('/agent-web/frontapi/checkMakerNum', { makerMobile: minCache.get('mobile') })
    })
    expect(response.data).toBe('800000')
  }
  await followMakerLink()
  const mobile = `134${String(Date.now()).slice(-8)}`
  await page.getByPlaceholder('请输入您的手机号').fill(mobile)
  await acceptTerms(page)
  await page.getByRole('button', { name: '获取验证码' }).tap()
  await page.getByLabel('6位验证码').fill(await sandbox.codeFor(mobile))
  await expectMakerCustomer()

  // The storage must be cleared while the app is still open, as about:blank has no access to it.
  // The second round then starts as a newcomer again.
  await page.evaluate(() => localStorage.clear())
  await page.goto('about:blank')
  await followMakerLink()
  await page.getByRole('button', { name: '新用户注册' }).tap()
  const registration = pageNamed(page, 'UserRegistration')
  await acceptTerms(registration)
  await registration.getByRole('button', { name: '本机号码一键注册' }).tap()
  await expectMakerCustomer()
})

// Each entry holds the button under test, the end of its address, and the buttons to tap on the
// way to it. The third one, for example, taps 微信登录 and 允许 before 本机号码一键绑定 appears.
for (const [button, path, ...way] of [
  ['本机号码一键登录', 'login/operators/update', '一键登录'],
  ['本机号码一键注册', 'register/operators/add', '验证码登录', '新用户注册'],
  ['本机号码一键绑定', 'bind/mobile/operators/update', '微信登录', '允许'],
])
  test(`${button} sends a new carrier code at the next tap if the old one has expired`, async ({ page, sandbox }) => {
    await sandbox.planResponse({
      path: `/membra-web/frontapi/${path}`,
      reply: { code: '1', message: '授权已过期，请重试' },
    })
    await page.goto(orders)
    await acceptTerms(page)
    // Names must match exactly, since 一键登录 is also a part of 本机号码一键登录.
    for (const name of way) await page.getByRole('button', { name, exact: true }).tap()
    const submit = page.getByRole('button', { name: button })
    await submit.waitFor()
    // Waiting for the button first makes sure that the last checkbox is the one of the page just
    // reached. check leaves a ticked box alone, whereas a tap would clear it if the way has stayed
    // on the page where the terms were accepted.
    await page.getByRole('checkbox').last().check()
    const toasts = await recordToasts(page)
    await submit.tap()
    await expect.poll(toasts).toContain('授权已过期')
    await submit.tap()
    await expectOrderList(page)
    const requests = await sandbox.requests(`/membra-web/frontapi/${path}`)
    // Both taps send an accessCode. If the second one repeated the expired code, the set would
    // hold 1 value instead of 2.
    expect(new Set(requests.map(({ body }) => body.accessCode)).size).toBe(2)
  })

test('a WeChat account stays linked to the mobile number at later logins, until it is unlinked', async ({ page }) => {
  const logInByWechat = async () => {
    await page.goto(orders)
    await acceptTerms(page)
    await page.getByRole('button', { name: '微信登录' }).tap()
    await page.getByRole('button', { name: '允许' }).tap()
  }
  await logInByWechat()
  await page.getByRole('button', { name: '本机号码一键绑定' }).tap()
  await expectOrderList(page)

  // The response to the next login lacks the mobile number. The app must still be able to send a verification code.
  await page.evaluate(() => window.$utils.minCache.clear())
  await page.goto('about:blank')
  // No binding step follows this time: the order list must open right after 允许, which shows that
  // the server still knows the link.
  await logInByWechat()
  await expectOrderList(page)
  await openPage(page, 'UserAuthSms', { scene: codeScene.payPassword })
  const toasts = await recordToasts(page)
  await pageNamed(page, 'UserAuthSms').getByRole('button', { name: '获取验证码' }).tap()
  await expect.poll(toasts).toContain('验证码发送成功')

  await openPage(page, 'MyBind')
  const account = pageNamed(page, 'MyBind').getByRole('button', { name: '微信' })
  await expect(account).toContainText('解绑')
  await account.tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(account).toContainText('未绑定')
  // The recorder has run since before the code was sent, so an exact match proves that unlinking
  // added no message of its own.
  expect((await toasts()).trim()).toBe('验证码发送成功')
})

/**
 * Stops after 立即注册. What comes next depends on the number: a question if it has an account,
 * otherwise the field for the SMS code.
 */
async function register(page: Page, mobile: string) {
  await page.goto(orders)
  await page.getByRole('button', { name: '新用户注册' }).tap()
  const registration = pageNamed(page, 'UserOtherRegistration')
  await registration.getByPlaceholder('请输入您的手机号').fill(mobile)
  await acceptTerms(registration)
  await registration.getByRole('button', { name: '立即注册' }).tap()
}

test('registering a number that has an account leads to the login, with the number filled in', async ({ page }) => {
  const mobile = '13900000000'
  await register(page, mobile)
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(pageNamed(page, 'UserLogin').getByPlaceholder('请输入您的手机号')).toHaveValue(mobile)
})

test('a registration whose responses get lost can be repeated, and then logs in to the account that it has created', async ({
  page,
  sandbox,
}) => {
  const mobile = `138${String(Date.now()).slice(-8)}`
  await register(page, mobile)
  const sending = '**/register/captchas/add'
  // The server carries out the registration, but the app sees a broken connection. The route stays
  // until unroute, so repeated attempts fail too and the button to retry has to appear. By then
  // the account exists, which is why the retry must end in a login.
  await page.route(sending, async (route) => (await route.fetch(), await route.abort()))
  await page.getByLabel('6位验证码').fill(await sandbox.codeFor(mobile))
  const retry = page.getByRole('button', { name: '点击重试' })
  await expect(retry).toBeVisible()
  await page.unroute(sending)
  await retry.tap()
  await expectOrderList(page)
})

test('a right code that is typed while a wrong one is being checked is sent too', async ({ page, sandbox }) => {
  const mobile = `136${String(Date.now()).slice(-8)}`
  // The phone's clock is an hour fast.
  await page.addInitScript(() => {
    const { now } = Date
    Date.now = () => now() + 3_600_000
  })
  await page.goto(orders)
  await page.getByRole('button', { name: '验证码登录' }).tap()
  await page.getByPlaceholder('请输入您的手机号').fill(mobile)
  await acceptTerms(page)
  await page.getByRole('button', { name: '获取验证码' }).tap()
  const right = await sandbox.codeFor(mobile)
  // The delay keeps the check of the first code running for a second, so the right code is typed
  // in the middle of it.
  await sandbox.planResponse({ path: '/membra-web/frontapi/login/captchas/update', delay: 1000 })
  const code = page.getByLabel('6位验证码')
  // Picks a code that is surely wrong: 111111, or 222222 if 111111 happens to be the right one.
  await code.fill(right === '111111' ? '222222' : '111111')
  await code.fill(right)
  await expectOrderList(page)
})

test('the login page shows that the password is wrong, but no errors of background requests', async ({
  page,
  sandbox,
}) => {
  const root = '/membra-web/frontapi'
  const reply = { code: '1', message: '系统繁忙' }
  const need = '/membra-web/api/user/init.do'
  for (const path of [`${root}/login/type/list`, need, '/agent-web/frontapi/checkMakerNum'])
    await sandbox.planResponse({ path, times: 9, reply })
  await page.goto('/#/about-us')
  const toasts = await recordToasts(page)
  await page.goto('/#/user/login')
  await page.getByPlaceholder('请输入手机号').fill('13800000000')
  await page.getByPlaceholder('请输入密码').fill('Lumeno124')
  await acceptTerms(page)
  await page.getByRole('button', { name: '登录', exact: true }).tap()
  await expect.poll(toasts).toContain('密码')
  await expect.poll(() => sandbox.requests(need)).toHaveLength(1)
  await page.getByRole('button', { name: '验证码登录' }).tap()
  await expect.poll(() => sandbox.requests('/agent-web/frontapi/checkMakerNum')).toHaveLength(1)
  // The refusals must have arrived before the toasts are read, or the check would pass just
  // because it came too early.
  await page.waitForLoadState('networkidle')
  expect(await toasts()).not.toContain(reply.message)
})

test('a login by password keeps the number with which it was sent, even if another number is typed meanwhile', async ({
  page,
}) => {
  await openApp(page)
  await openPage(page, 'UserLogin')
  const respond = await holdRequests(page, '/login/password/update')
  await logInByPassword(page, '13800000000')
  const login = pageNamed(page, 'UserLogin')
  await login.getByRole('button', { name: '验证码登录' }).tap()
  await login.getByPlaceholder('请输入您的手机号').fill(newMobileNumber())
  // The login is let go only after the other number is in the field. An app that read the field
  // when the response came would store the wrong number.
  respond()
  await login.waitFor({ state: 'detached' })
  expect(await page.evaluate(() => window.$utils.minCache.get('mobile'))).toBe('13800000000')
})
