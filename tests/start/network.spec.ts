/*
 * Checks how the app recovers from lost requests and slow scripts. The tests break the network in
 * three ways: they put the whole browser context offline, intercept single requests with
 * `page.route`, or send an `online` event by hand. Recovery is then read from what the page shows
 * or from the requests that the sandbox has counted. In these tests the order matters: a fault has
 * to be in place before the page opens and be removed before the app is told that the network is
 * back.
 */
import type { PageName } from '@/kit/pages'
import { sendAnyRequest, expect, openHome, openPage, pageNamed, test } from '../shopper'

const loginLogPath = '/membra-web/frontapi/login/log/list'

test('when the network returns, a failed page loads again at once if it is visible, and otherwise when it is shown', async ({
  page,
  context,
  sandbox,
}) => {
  await openHome(page)
  await sandbox.logIn(page, { mobile: '13800000000' })
  const log = pageNamed(page, 'MyLog')
  await openPage(page, 'MyLog')
  await expect(log.getByText('登录').first()).toBeVisible()
  // The first visit has loaded this page's code, so the second one can draw the page offline and
  // fail only on its data. AboutUs was never opened, so it fails as a whole.
  await page.goBack()

  await context.setOffline(true)
  await openPage(page, 'MyLog')
  await expect(log.getByRole('button', { name: /重/ })).toBeVisible()
  await openPage(page, 'AboutUs')
  const about = pageNamed(page, 'AboutUs')
  await expect(about.getByText('页面没有加载成功')).toBeVisible()

  // Counted while still offline. An equal count after AboutUs has recovered proves that the
  // covered MyLog has not asked again; it does so only after the step back.
  const { length } = await sandbox.requests(loginLogPath)
  await context.setOffline(false)
  await expect(about.getByText('隐私政策')).toBeVisible()
  expect(await sandbox.requests(loginLogPath)).toHaveLength(length)
  await page.goBack()
  await expect(log.getByText('登录').first()).toBeVisible()
})

test('the tab bar works while the code of a tab is still loading', async ({ page }) => {
  await openHome(page)
  const tab = (screen: PageName, name: string) => pageNamed(page, screen).getByRole('button', { name, exact: true })
  // The app must be running before its scripts are held back, otherwise there would be no tab bar
  // to press.
  await expect(tab('Index', '购物车')).toBeVisible()
  await page.route('**/assets/*.js', () => {}) // the scripts never arrive
  await tab('Index', '购物车').tap()
  await expect(tab('Cart', '购物车')).toHaveAttribute('aria-current', 'page')
  await tab('Cart', '首页').tap()
  await expect(pageNamed(page, 'Index')).toBeVisible()
})

test('pictures that failed to load are loaded again as soon as another request succeeds', async ({ page }) => {
  await openHome(page)
  let isWeak = true
  await page.route('**', (route) =>
    isWeak && route.request().resourceType() === 'image' ? route.abort() : route.fallback(),
  )
  await openPage(page, 'SearchResult', { keyword: '苹果' })
  const pictures = pageNamed(page, 'SearchResult').locator('.goods-picture img')
  // Gives false for a picture that is still loading, 0 for one that has failed, and the width in
  // pixels for a loaded one.
  const pictureWidths = () =>
    pictures.evaluateAll((all: HTMLImageElement[]) => all.map((one) => one.complete && one.naturalWidth))
  await expect.poll(pictureWidths).toEqual([0, 0, 0])
  // Four characters are enough to tell a replaced picture, `url(`, from an ordinary one, whose
  // `normal` becomes `norm`.
  const pictureContents = () =>
    pictures.evaluateAll((all) => all.map((one) => getComputedStyle(one).content.slice(0, 4)))
  expect(await pictureContents()).toEqual(['url(', 'url(', 'url(']) // the app shows a plain tile, not the browser's icon for broken pictures
  isWeak = false
  // Every round sends another request, because a successful request is what makes the app try its
  // pictures again.
  await expect.poll(async () => (await sendAnyRequest(page), pictureWidths())).not.toContain(0)
  await expect.poll(pictureContents).not.toContain('url(')
})

test('tabs without an icon don’t show a broken picture when the network returns', async ({ page }) => {
  // Passes on the server's real answer with only the icon paths emptied: `conPath":"a.png"`
  // becomes `conPath":""`.
  await page.route(/page\/release\/get.*type=22/, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replaceAll(/(conPath":)"[^"]+"/g, '$1""') })
  })
  await openHome(page)
  const icons = pageNamed(page, 'Index').locator('.tabbar__icon')
  await expect(icons.first()).toHaveAttribute('src', '')
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await sendAnyRequest(page)
  // The set merges equal addresses, so a single tab with a different one adds a second member and
  // fails the test.
  const addresses = await icons.evaluateAll((all) => all.map((one) => one.getAttribute('src')))
  expect(new Set(addresses)).toEqual(new Set(['']))
})

/** Requests for all kinds of data except long lists, each with a text that the page shows after the response. */
const partsThatReload: [PageName, question: RegExp, text: string | RegExp][] = [
  ['AboutUs', /h5Setting/, /版权所有/],
  ['MyBind', /bind\/account\/list/, '未绑定'],
  ['MyPaySet', /password\/pay\/get/, '未设置'],
  ['MyCoupon', /mycoupon\/.*count/, '全部(0)'],
  ['MyDiscountCode', /code\/count\/get/, '全部(0)'],
  ['zhuanpan', /zhuanpanConfig/, '谢谢参与'],
  ['OrchardGame', /getGameinfo/, '30g'],
]

test('each lost request for a page’s data is repeated when the network returns', async ({ page, sandbox }) => {
  await openHome(page)
  // Listens for the failure before opening the page, so that a quick one isn't missed. The block
  // is lifted before the `online` event, or the repeated request would be aborted too.
  const expectToLoadOnceOnline = async ([name, question, text]: (typeof partsThatReload)[number]) => {
    await page.route(question, (route) => route.abort())
    const failedRequest = page.waitForEvent('requestfailed', (request) => question.test(request.url()))
    await openPage(page, name)
    await failedRequest
    await page.unroute(question)
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    await expect(pageNamed(page, name).getByText(text).first()).toBeVisible()
  }
  await expectToLoadOnceOnline(['UserLogin', /login\/type\/list/, '其他登录方式'])
  await sandbox.logIn(page)
  for (const row of partsThatReload) await expectToLoadOnceOnline(row)
})
