import { createServer, request as ask } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page, Request } from '@playwright/test'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { expect, recordToasts, openApp, openHome, openPage, pageNamed, namesOfOpenPages, test } from '../shopper'

/**
 * Waits until the app has loaded all files that it loads in advance, as in a tab that was left open for a while. The
 * sheet that adds goods to the cart comes last.
 */
async function waitForFilesLoadedAhead(page: Page) {
  await expect(page.locator('[data-page][tabindex]').first()).toBeAttached()
  await page.waitForFunction(() => {
    const loadedFiles = performance.getEntriesByType('resource').map(({ name }) => name)
    const requestedFiles = [...document.querySelectorAll<HTMLLinkElement>('link[href*="/assets/"]')].map(
      ({ href }) => href,
    )
    return (
      loadedFiles.some((file) => file.includes('exampleSku')) &&
      requestedFiles.every((file) => loadedFiles.includes(file))
    )
  })
}

/**
 * Makes requests for further files fail until the page is loaded again. `status` gives the reason: an update has
 * replaced the files (404), a gateway refuses too many requests (429), or the network is down (0).
 */
async function failFurtherFiles(page: Page) {
  const state = { status: 0, starts: 0 }
  await page.route('**/assets/**', (route) => {
    if (state.starts) return route.fallback()
    return state.status ? route.fulfill({ status: state.status }) : route.abort()
  })
  page.on('request', (request) => void (request.isNavigationRequest() && state.starts++))
  return state
}

/**
 * Opens a page with a text field, and makes requests for further files fail. From there, the stories open the page of
 * coupons.
 */
async function openFormAndFailFiles(page: Page) {
  await openApp(page)
  await openPage(page, 'ContactUs')
  const field = pageNamed(page, 'ContactUs').getByRole('textbox').first()
  await expect(field).toBeVisible()
  await waitForFilesLoadedAhead(page)
  return { field, files: await failFurtherFiles(page), retry: page.getByText('页面没有加载成功') }
}
async function expectCouponCenter(page: Page) {
  await expect(pageNamed(page, 'CouponCenter').locator('.container')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'AboutUs', 'ContactUs', 'CouponCenter'])
}

test('after an update, a tap on “retry” reloads the app for a page that failed to open, but not if the network or a gateway fails', async ({
  page,
}) => {
  const { files, retry } = await openFormAndFailFiles(page)
  await openPage(page, 'CouponCenter')
  const isCheck = (request: Request) => request.method() === 'HEAD'
  const gatewayResponse = page.waitForResponse((response) => isCheck(response.request()))
  files.status = 429
  await retry.tap()
  await gatewayResponse
  await page.waitForTimeout(500) // enough time for a reload to begin
  expect(files.starts).toBe(0)
  const failedRequest = page.waitForEvent('requestfailed', isCheck)
  files.status = 0
  await retry.tap()
  await failedRequest
  await expect(retry).toBeVisible()
  expect(files.starts).toBe(0)
  files.status = 404
  await retry.tap()
  await expectCouponCenter(page)
  expect(files.starts).toBe(1)
})

test('after an update, the app asks before it reloads if the shopper has typed something', async ({ page }) => {
  const { field, files, retry } = await openFormAndFailFiles(page)
  const question = page.getByRole('alertdialog', { name: '应用已更新' })
  await field.fill('很好')
  files.status = 404
  await openPage(page, 'CouponCenter')
  await retry.tap()
  await question.getByRole('button', { name: '取消' }).tap()
  await page.goBack()
  await expect(field).toHaveValue('很好')
  await expect(retry).toHaveCount(0) // waits until the page has slid out
  expect(files.starts).toBe(0)

  await openPage(page, 'CouponCenter')
  await retry.tap()
  await question.getByRole('button', { name: '刷新' }).tap()
  await expectCouponCenter(page)
})

test('a poster whose files fail to load shows a message, and reloads the app if there is an update', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.plain}`)
  const openShareSheet = async () => {
    await page.getByRole('button', { name: '更多' }).tap()
    await page.getByText('分享', { exact: true }).filter({ visible: true }).last().tap()
  }
  const poster = page.getByRole('button', { name: '海报' })
  await waitForFilesLoadedAhead(page)
  await openShareSheet()
  await expect(poster).toBeVisible()
  const files = await failFurtherFiles(page)
  const toasts = await recordToasts(page)
  const failedRequest = page.waitForEvent('requestfailed', (request) => request.method() === 'HEAD')
  await poster.tap()
  await expect.poll(toasts).toContain('网络不给力')
  await failedRequest
  expect(files.starts).toBe(0)

  files.status = 404
  await openShareSheet()
  await poster.tap()
  await expect(page.getByText('应用已更新，刷新后请重试')).toBeVisible()
  await expect.poll(() => files.starts).toBe(1)
  await openShareSheet()
  await poster.tap()
  await expect(page.getByRole('img', { name: '海报' })).toBeVisible()
})

test('the app’s first styles are loaded again if they get lost', async ({ page }) => {
  await page.route('**/assets/first-*.css', (route) => route.abort(), { times: 1 })
  await openHome(page)
  await expect(pageNamed(page, 'Index').locator('.tabbar__bar')).toHaveCSS('position', 'fixed')
})

/**
 * Serves the shop from a server of its own. The browser caches only the files that match `cachedFiles`, and index.html
 * for a step back.
 */
async function startHost(baseURL: string, cachedFiles: RegExp) {
  const host = { files: 'here' as 'here' | 'lost' | 'outdated' | 'missing', starts: 0, address: '' }
  const server = createServer((request, response) => {
    const { url = '', method, headers } = request
    const isFile = url.startsWith('/assets/')
    if (url === '/') {
      host.starts++
      if (host.files === 'outdated') host.files = 'here' // the new index.html names the new files
    } else if (host.files !== 'here') {
      // Closes the connection without a response. A response would show the app that the network is back, and the app
      // would try again by itself.
      if (!isFile || host.files === 'lost') return response.destroy()
      // Sends index.html in place of a missing file, as many servers do. The response to the app's check for an update
      // is delayed, as on a slow network.
      response.writeHead(200, { 'content-type': 'text/html' })
      return void setTimeout(() => response.end(), method === 'HEAD' ? 2500 : 0)
    }
    const forwardedRequest = ask(baseURL + url, { method, headers }, (shopResponse) => {
      if (isFile && !cachedFiles.test(url)) shopResponse.headers['cache-control'] = 'no-store'
      shopResponse.pipe(response.writeHead(shopResponse.statusCode!, shopResponse.headers))
    })
    request.pipe(forwardedRequest.on('error', () => response.destroy()))
  }).listen(0)
  server.unref()
  host.address = `http://localhost:${(server.address() as AddressInfo).port}/`
  return host
}
async function stepBackWithFiles(page: Page, host: Awaited<ReturnType<typeof startHost>>, files: typeof host.files) {
  await page.goto('about:blank')
  host.files = files
  await page.goBack({ waitUntil: 'commit' })
}

const firstScript = /\/(first|rolldown-runtime)-/
for (const [title, cachedFiles] of [
  ['nothing', /^$/],
  ['its first script alone', firstScript],
] as const)
  test(`a step back to the shop after an update opens the same page, if the browser has cached ${title}`, async ({
    page,
    baseURL,
  }) => {
    const host = await startHost(baseURL!, cachedFiles)
    const about = pageNamed(page, 'AboutUs').getByText('隐私政策')
    await page.goto(`${host.address}#/about-us`)
    await expect(about).toBeVisible()
    for (const starts of [2, 3]) {
      await stepBackWithFiles(page, host, 'outdated')
      await expect.poll(() => host.starts).toBe(starts)
      await expect(about).toBeVisible()
    }
    await stepBackWithFiles(page, host, 'missing')
    await expect.poll(() => host.starts).toBe(4)
    await page.waitForTimeout(3000)
    expect(host.starts, 'a broken host is asked once more only').toBe(4)
  })

test('a shop that was started offline from the cache opens a tab after an update by a tap on “retry”', async ({
  page,
  baseURL,
}) => {
  const host = await startHost(baseURL!, firstScript)
  await page.goto(`${host.address}#/index`)
  const tab = pageNamed(page, 'Index').getByRole('button', { name: '分类', exact: true })
  await expect(tab).toBeVisible()
  await stepBackWithFiles(page, host, 'lost')
  await tab.tap()
  const retry = page.getByRole('button', { name: '页面没有加载成功，点击重试' })
  await expect(retry).toBeVisible()
  host.files = 'outdated'
  const category = pageNamed(page, 'Category').locator('.container')
  // Another part of the app may notice the update first, and then reload the page before the tap.
  await Promise.race([retry.tap(), category.waitFor()])
  await expect(category).toBeVisible()
  expect(host.starts).toBe(2)
})
