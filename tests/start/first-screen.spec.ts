/*
 * Checks what the app shows at its start when data are late, lost, refused or already on their
 * way. Requests are aborted, left pending or answered later through a captured route, while the
 * sandbox supplies planned replies and counts what was asked for. Routes and listeners are set up
 * before the `goto` that triggers the requests.
 */
import type { Route } from '@playwright/test'
import { sendAnyRequest, expect, loseRequest, pageNamed, namesOfOpenPages, topPageQuery, test } from '../shopper'

const cmsPage = '/api/frontapi/cms/page/release/get'
const shareData = '/social-web/frontapi/common/share/param/get'

test('the first launch opens the home page even if the greeting’s picture fails to load', async ({ page }) => {
  // The `\b` on both sides keeps the pattern from matching a longer number such as 211.
  await page.route(/release\/get\?.*\btype=21\b/, (route) => route.abort())
  await page.goto('/')
  await expect(pageNamed(page, 'Index').locator('[data-id]').nth(1)).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index'])
})

test('the first launch ends even while the greeting’s picture and the home page are still loading', async ({
  page,
}) => {
  // A handler that neither answers nor aborts leaves the requests pending for the whole test.
  await page.route(/release\/get\?.*\btype=(21|1)\b/, () => {})
  await page.goto('/')
  await expect(pageNamed(page, 'Index')).toBeVisible()
  await expect(page.locator('.first')).toHaveCount(0)
  // The tap succeeds only if nothing invisible from the greeting still covers the home page.
  await page.getByRole('button', { name: '我的' }).tap()
  await expect(pageNamed(page, 'Mine')).toBeVisible()
})

test('data that the HTML has already requested aren’t requested again', async ({ page, sandbox }) => {
  const banners: string[] = []
  page.on('request', (request) => request.url().includes('/poster/') && banners.push(request.url()))
  await page.goto('/#/index')
  await expect(page.locator('.first')).toHaveCount(0)
  await expect(page.locator('.plat-index')).toBeVisible()
  const types = (await sandbox.requests(cmsPage)).map(({ query }) => query.type)
  // A set drops duplicates, so the lists are equal only if no type was requested twice.
  expect(types).toEqual([...new Set(types)])
  expect(types).toEqual(expect.arrayContaining(['1', '22']))
  expect(await sandbox.requests('/search/frontapi/hotWord/list')).toHaveLength(1)
  expect(await sandbox.requests('/membra-web/frontapi/common/appinfo/get')).toHaveLength(1)
  // Counts how often the first banner's address occurs, so a preloaded picture must not be fetched
  // again under the same address.
  expect(banners.filter((url) => url === banners[0])).toHaveLength(1)
})

test('the home page opens before the settings have loaded, and changes to that of a single store if they say so', async ({
  page,
  sandbox,
}) => {
  // The promise resolves with the route once the request arrives. The request then hangs until
  // `fulfill`, which lets the test decide when the settings load.
  const heldRoute = new Promise<Route>((resolve) => void page.route(/common\/appinfo\/get/, resolve))
  await page.goto('/#/index')
  await expect(pageNamed(page, 'Index').locator('[data-id]').nth(1)).toBeVisible()
  await (await heldRoute).fulfill({ json: { code: '0', data: { domainMode: 2 } } })
  const requestedPageTypes = async () => (await sandbox.requests(cmsPage)).map(({ query }) => query.type)
  // Polls because the page types 11 and 27 are requested only after the held settings have been
  // answered.
  await expect.poll(requestedPageTypes).toEqual(expect.arrayContaining(['11', '27']))
})

test('an invitation to a neighbours’ group sends a guest to the login only once', async ({ page, sandbox }) => {
  await sandbox.planResponse({ path: '/search/ad/search', reply: { code: '0', data: {} } })
  await sandbox.planResponse({
    path: shareData,
    reply: { code: '0', data: { bizType: 52, bizValue: '{"hermesId":5}' } },
  })
  await page.goto('/#/wx-share-page?scene=abc')
  await expect(pageNamed(page, 'UserLogin')).toBeVisible()
  expect(await topPageQuery(page)).toEqual({ redirect: 'Index' })
  await page.goBack()
  await expect(pageNamed(page, 'Index')).toBeVisible()
  // A second redirect to the login might come late, so the stack is checked only after a pause.
  await page.waitForTimeout(500)
  expect(await namesOfOpenPages(page)).toEqual(['Index'])
})

test('an invitation sends a guest to the login even if its data arrive after the home page has opened', async ({
  page,
}) => {
  const heldRoute = new Promise<Route>((resolve) => void page.route(/share\/param\/get/, resolve))
  // Here the share code stands before the hash, and its data are held until the home page is
  // visible.
  await page.goto('/?shareCode=abc#/index')
  await expect(pageNamed(page, 'Index').locator('[data-id]').nth(1)).toBeVisible()
  await (await heldRoute).fulfill({ json: { code: '0', data: { bizType: 52, bizValue: '{"hermesId":5}' } } })
  await expect(pageNamed(page, 'UserLogin')).toBeVisible()
})

test('an expired share code opens the home page', async ({ page, sandbox }) => {
  await sandbox.planResponse({ path: shareData, reply: { code: '1', message: '分享已失效' } })
  await page.goto('/#/wx-share-page?scene=gone')
  await expect(pageNamed(page, 'Index')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index'])
})

test('a scanned poster opens its page even if the first request gets lost', async ({ page, sandbox }) => {
  await sandbox.planResponse({ path: shareData, reply: { code: '0', data: { bizType: 68 } } })
  await loseRequest(page, shareData)
  // Starts to wait before the page loads, or the failure could pass unnoticed.
  const failedRequest = page.waitForEvent('requestfailed')
  await page.goto('/#/wx-share-page?scene=abc')
  await failedRequest
  await sendAnyRequest(page) // the response to this request shows the app that the network is back
  await expect(pageNamed(page, 'IntegralMall')).toBeVisible()
  // The poster's page lies over the home page, so a step back has somewhere to lead.
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'IntegralMall'])
})
