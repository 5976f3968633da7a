/*
 * Checks when the app asks for a login, where it goes afterwards, and which servers receive the
 * login token. The tests read the app's state in two ways: through the names and the query of the
 * open pages, which show what the login would return to, and through window.$utils, whose cache
 * holds the token under the key ut. An expired login is simulated by storing an unusable token
 * there. Going to about:blank before a link makes the browser load the app afresh, because a
 * change of the hash alone would keep it running.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from '@playwright/test'
import {
  expect,
  logInByPassword,
  openApp,
  openHome,
  openPage,
  openTab,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  expireAndRenewLogin,
  test,
  topPageName,
} from '../shopper'

const memberInfo = '/crm-web/frontapi/member/info/get'
/**
 * Sends the request through the app's own client, so that it gets the same headers as the app's
 * other requests. Failures are swallowed because the callers check what was sent, not what came
 * back.
 */
const requestInApp = (page: Page, url: string) =>
  page.evaluate((url) => window.$utils.minRequest.get(url).catch(() => {}), url)

test('the list of orders sends guests to the login page, and opens for members', async ({ page, sandbox }) => {
  await openHome(page)
  await page.goto('/#/my-order/list?status=1060')
  await expect(pageNamed(page, 'UserLogin')).toBeVisible()
  // The query keeps the target and its own parameter, so that the login can open the list with
  // status 1060 again.
  expect(await topPageQuery(page)).toEqual({ redirect: 'MyOrderList', status: '1060' })
  // Going back must skip the list, which would otherwise send the guest straight to the login page
  // again.
  await page.goBack()
  await expect(pageNamed(page, 'Index')).toBeVisible()

  await sandbox.logIn(page)
  await page.goto('/#/my-order/list?status=1060')
  await expect(pageNamed(page, 'MyOrderList')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'MyOrderList'])
})

test('the login returns to an external page that is open, but never to one that a link names', async ({
  page,
  sandbox,
}) => {
  // The host begins like an address of the shop, but its end decides whom it belongs to. A check
  // of the beginning alone would take it for the shop's.
  const foreign = 'https://lumeno.shop.account-security-centre.somebody-else.example/'
  const query = `url=${encodeURIComponent(foreign)}`
  await page.route(`${foreign}**`, (route) => route.fulfill({ contentType: 'text/html', body: '<p>lumeno</p>' }))
  const mobile = '13800000000'
  await openApp(page)
  await sandbox.logIn(page, { mobile })
  await page.goto(`/#/web-view/index?${query}`)
  const host = pageNamed(page, 'webViewIndex').getByText(new URL(foreign).host)
  // Screen readers read this label aloud. It names the website that is shown.
  await expect(pageNamed(page, 'webViewIndex')).toHaveAttribute('aria-label', new URL(foreign).host)
  // Measures how far the text sticks out of its parent. A right edge at 380 in a parent that ends
  // at 360 gives 20 and fails, while 0 or less means that the end of the host is visible.
  const cutOff = await host.evaluate(
    (host) => host.getBoundingClientRect().right - host.parentElement!.getBoundingClientRect().right,
  )
  expect(Math.round(cutOff)).toBeLessThanOrEqual(0)
  await expireAndRenewLogin(page, mobile)
  await expect.poll(() => topPageName(page)).toBe('webViewIndex')

  // Ends the running app, so that the external page is no longer open and is named by the link
  // alone.
  await page.goto('about:blank')
  await page.goto(`/#/user/login?redirect=webViewIndex&${query}`)
  await logInByPassword(page, mobile)
  await expect.poll(() => topPageName(page)).toBe('Index')
})

test('the login page opens only once if several responses report an expired login', async ({ page }) => {
  await page.goto('/#/about-us?from=mail')
  await pageNamed(page, 'AboutUs').waitFor()
  // Starts five requests in one go, so that several are under way when the first refusal arrives.
  // They are expected to fail, and allSettled keeps a rejection from ending the script.
  await page.evaluate(async (path) => {
    const { minCache, minRequest } = window.$utils
    minCache.set('ut', 'ended')
    await Promise.allSettled([1, 2, 3, 4, 5].map(() => minRequest.get(path)))
  }, memberInfo)
  await expect(pageNamed(page, 'UserLogin')).toBeVisible()
  expect(await topPageQuery(page)).toEqual({ redirect: 'AboutUs', from: 'mail' })
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'AboutUs', 'UserLogin'])
})

test('a link opens its page even if the login expired while the app was closed, unless the page needs one', async ({
  page,
}) => {
  await openApp(page)
  await page.evaluate(() => window.$utils.minCache.set('ut', 'ended'))
  await page.goto('about:blank')
  await page.goto('/#/about-us')
  await expect(pageNamed(page, 'AboutUs')).toBeVisible()

  await page.evaluate(() => window.$utils.minCache.set('ut', 'ended'))
  await page.goto('about:blank')
  await page.goto('/#/my-order/list')
  await expect(pageNamed(page, 'UserLogin')).toBeVisible()
  expect(await topPageQuery(page)).toEqual({ redirect: 'MyOrderList' })
})

test('the login token is sent with the shop’s requests and uploads, but to no other server', async ({
  page,
  sandbox,
}) => {
  // Looks at the latest request for the path. If there was none, the result is undefined, which
  // fails a comparison with true.
  const wasSentWithLogin = async (path: string) => (await sandbox.requests(path)).at(-1)?.hasUt
  const ut = await sandbox.logIn(page)
  await openApp(page)
  await requestInApp(page, memberInfo)
  expect(await wasSentWithLogin(memberInfo)).toBe(true)

  await page.context().clearCookies() // as phones do when they close the app
  await page.goto('about:blank')
  await openHome(page)
  const chooser = page.waitForEvent('filechooser')
  await page.getByLabel('拍照搜索').tap()
  await (await chooser).setFiles({ name: 'shoes.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await expect(pageNamed(page, 'SearchImgResult')).toBeVisible()
  expect(await wasSentWithLogin('/api/frontapi/common/file/add')).toBe(true)
  await requestInApp(page, memberInfo)
  expect(await wasSentWithLogin(memberInfo)).toBe(true)
  // The reports are checked for the login in three forms: the flag in the log, the token itself,
  // and the log's placeholder.
  const reports = await sandbox.requests('/api/data-bus/userBehavior/track.do')
  expect(reports.filter(({ hasUt }) => hasUt)).toEqual([])
  expect(JSON.stringify(reports)).not.toContain(ut)
  expect(JSON.stringify(reports)).not.toContain('(hidden)') // the sandbox's log writes "(hidden)" in place of a login

  const receivedRequests: string[] = []
  // Listens on a free port, which makes it a different origin from the app's. It records the
  // method, headers and URL, so a token is found wherever it was put. The access-control headers
  // let a preflight request succeed, without which the browser might never send the GET.
  const foreignServer = createServer((request, response) => {
    receivedRequests.push(request.method + JSON.stringify(request.headers) + request.url)
    const headers = { 'access-control-allow-origin': '*', 'access-control-allow-headers': '*' }
    response.writeHead(200, headers).end('{"code":"0"}')
  }).listen(0)
  await requestInApp(page, `http://localhost:${(foreignServer.address() as AddressInfo).port}/`)
  foreignServer.close()
  // Proves that the request arrived, since the check for the token would also pass if nothing had
  // been received.
  expect(receivedRequests.some((request) => request.startsWith('GET'))).toBe(true)
  expect(receivedRequests.join()).not.toContain(ut)
})

test('refused requests don’t send a guest to the login page, only taps do', async ({ page }) => {
  const refusedPaths = /frontapi.*(cart|favorite|coupon|consult|tag)/
  await page.route(refusedPaths, (route) => route.fulfill({ json: { code: '770012', message: 'token已失效' } }))
  await openHome(page)
  await openPage(page, 'ProductDetail', { mpId: 1501020300 })
  await expect(pageNamed(page, 'ProductDetail')).toContainText('¥')
  // Waits until the refused requests have been answered, as a redirect to the login could follow
  // any of them.
  await page.waitForLoadState('networkidle')
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail'])
  await page.goBack()
  await openTab(page, 'Cart')
  await expect(pageNamed(page, 'Cart').getByRole('button', { name: '去登录' })).toBeVisible()
  await openTab(page, 'Index')
  await openPage(page, 'CouponCenter')
  const coupons = pageNamed(page, 'CouponCenter')
  await coupons.getByRole('button', { name: '去登录' }).tap()
  // The refusals must stop before the login, or the coupons would be refused to the member as
  // well.
  await page.unroute(refusedPaths)
  await logInByPassword(page, '13800000000')
  await expect(coupons).toContainText('立即领取')
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'CouponCenter'])
})

test('a login on the page for choosing a place returns there, and shows the member’s addresses', async ({ page }) => {
  await openHome(page)
  // Without a stored position, the app offers the choice of a place again, which both ways below
  // depend on.
  const forgetPosition = () => page.evaluate(() => window.$utils.minCache.delete('position'))
  const ways = {
    async Index() {
      await forgetPosition()
      await openTab(page, 'Category')
      await openTab(page, 'Index')
      await page.getByRole('button', { name: '手动定位' }).tap()
    },
    async CouponCenter() {
      await forgetPosition()
      await openPage(page, 'CouponCenter')
      await pageNamed(page, 'PositionChooseCity').getByText('杭州').first().tap()
    },
  }
  for (const come of Object.values(ways)) {
    await come()
    const place = pageNamed(page, 'Position')
    await place.waitFor()
    // Recorded and not written out, because the open pages and the query depend on the way that
    // led here.
    const [pages, query] = [await namesOfOpenPages(page), await topPageQuery(page)]
    await place.getByRole('button', { name: '立即登录' }).tap()
    await logInByPassword(page, '13800000000')
    await expect(place).toContainText('天平路320弄')
    expect([await namesOfOpenPages(page), await topPageQuery(page)]).toEqual([pages, query])
    // Removes the login and the place, so that the next way also starts as a guest in a newly
    // loaded app.
    await page.evaluate(() => window.$utils.minCache.clear())
    await page.goto('about:blank')
    await openHome(page)
  }
})
