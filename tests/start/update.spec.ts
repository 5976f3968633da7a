import type { Page } from '@playwright/test'
import { showcase } from '../../sandbox/world/goods/showcase'
import { expect, noteToasts, openApp, openHome, openPage, pageNamed, pagesOf, test } from '../shopper'

/** What is fetched ahead is here, as in every tab that was left open for a while: last of all the sheet that adds to a cart. */
async function settle(page: Page) {
  await expect(page.locator('[data-page][tabindex]').first()).toBeAttached()
  await page.waitForFunction(() => {
    const here = performance.getEntriesByType('resource').map(({ name }) => name)
    const asked = [...document.querySelectorAll<HTMLLinkElement>('link[href*="/assets/"]')].map(({ href }) => href)
    return here.some((file) => file.includes('exampleSku')) && asked.every((file) => here.includes(file))
  })
}

/** What becomes of the files that the tab asks for: the line is dead, or an update has replaced them. */
async function loseFiles(page: Page) {
  const state = { isUpdated: false, starts: 0 }
  await page.route('**/assets/**', (route) => {
    if (state.starts) return route.fallback()
    return state.isUpdated ? route.fulfill({ status: 404 }) : route.abort()
  })
  page.on('request', (request) => void (request.isNavigationRequest() && state.starts++))
  return state
}

/** On a page to type in, from which the coupons open. */
async function openForm(page: Page) {
  await openApp(page)
  await openPage(page, 'ContactUs')
  const field = pageNamed(page, 'ContactUs').getByRole('textbox').first()
  await expect(field).toBeVisible()
  await settle(page)
  return { field, files: await loseFiles(page), retry: page.getByText('页面没有加载成功') }
}
async function expectCoupons(page: Page) {
  await expect(pageNamed(page, 'CouponCenter').locator('.container')).toBeVisible()
  expect(await pagesOf(page)).toEqual(['Index', 'AboutUs', 'ContactUs', 'CouponCenter'])
}

test('a tab from before an update opens its next page by a tapped retry; on a dead line nothing starts anew', async ({
  page,
}) => {
  const { files, retry } = await openForm(page)
  await openPage(page, 'CouponCenter')
  const lost = page.waitForEvent('requestfailed', (request) => request.method() === 'HEAD')
  await retry.tap()
  await lost
  await expect(retry).toBeVisible()
  expect(files.starts).toBe(0)
  files.isUpdated = true
  await retry.tap()
  await expectCoupons(page)
  expect(files.starts).toBe(1)
})

test('where something is typed, the shopper is asked before the app loads itself anew', async ({ page }) => {
  const { field, files, retry } = await openForm(page)
  const question = page.getByRole('alertdialog', { name: '应用已更新' })
  await field.fill('很好')
  files.isUpdated = true
  await openPage(page, 'CouponCenter')
  await retry.tap()
  await question.getByRole('button', { name: '取消' }).tap()
  await page.goBack()
  await expect(field).toHaveValue('很好')
  await expect(retry).toHaveCount(0) // its page has slid out
  expect(files.starts).toBe(0)

  await openPage(page, 'CouponCenter')
  await retry.tap()
  await question.getByRole('button', { name: '刷新' }).tap()
  await expectCoupons(page)
})

test('a poster whose files are lost is told, and after an update the app loads itself anew for it', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto(`/#/product/detail?mpId=${showcase.plain}`)
  const share = async () => {
    await page.getByRole('button', { name: '更多' }).tap()
    await page.getByText('分享', { exact: true }).filter({ visible: true }).last().tap()
  }
  const poster = page.getByRole('button', { name: '海报' })
  await settle(page)
  await share()
  await expect(poster).toBeVisible()
  const files = await loseFiles(page)
  const told = await noteToasts(page)
  await poster.tap()
  await expect.poll(told).toContain('网络不给力')
  expect(files.starts).toBe(0)

  files.isUpdated = true
  await share()
  await poster.tap()
  await expect(page.getByText('应用已更新，刷新后请重试')).toBeVisible()
  await expect.poll(() => files.starts).toBe(1)
  await share()
  await poster.tap()
  await expect(page.getByRole('img', { name: '海报' })).toBeVisible()
})

test('whose first styles got lost on the way sees the app as it is all the same', async ({ page }) => {
  await page.route('**/assets/first-*.css', (route) => route.abort(), { times: 1 })
  await openHome(page)
  await expect(pageNamed(page, 'Index').locator('.tabbar__bar')).toHaveCSS('position', 'fixed')
})
