/*
 * Checks how a product's sharing behaves when a service refuses with an error code and a message.
 * Both tests answer with the same refusal, the first by a route in the browser, the second by a
 * reply planned in the sandbox, and then look for its message on the page.
 */
import { expect, recordToasts, test } from '../shopper'

const apple = 1101010100
const refusal = '分享功能正在维护'
const reply = { code: '1', message: refusal }

test('the text for sharing a product is copied only with its link, which is requested again after a refusal', async ({
  page,
  sandbox,
}) => {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await sandbox.logIn(page, { mobile: '13800000000' })
  // The route's handler reads this flag at each request, so clearing it later lets the second tap
  // reach the service without removing the route.
  let isRefused = true
  await page.route('**/generate/shareUrlLink', (route) =>
    isRefused ? route.fulfill({ json: reply }) : route.continue(),
  )
  await page.goto(`/#/pages/product/select-material?mpId=${apple}`)
  const copy = page.getByRole('button', { name: '复制文案' })
  await copy.tap()
  await expect(page.getByText(refusal)).toBeVisible()
  await expect(page.getByText('复制成功')).toBeHidden()
  isRefused = false
  await copy.tap()
  await expect(page.getByText('复制成功')).toBeVisible()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('http')
})

test('the poster’s code is refused without a message until the shopper taps on the poster', async ({
  page,
  sandbox,
}) => {
  // The number of planned refusals leaves room for the request at opening as well as the one after
  // the tap.
  await sandbox.planResponse({ path: '/api/weixin/getQrImgBase64', times: 9, reply })
  await page.goto(`/#/product/detail?mpId=${apple}`)
  const toasts = await recordToasts(page)
  await expect.poll(() => sandbox.requests('/api/weixin/getQrImgBase64')).toHaveLength(1)
  await page.getByRole('button', { name: '更多' }).tap()
  await page.getByText('分享', { exact: true }).last().tap()
  const poster = page.getByRole('button', { name: '海报' })
  await expect(poster).toBeVisible()
  // The refusal must have arrived by now, or the empty record of toasts would prove nothing.
  await page.waitForLoadState('networkidle')
  expect(await toasts()).toBe('')
  await poster.tap()
  await expect(page.getByText(refusal)).toBeVisible()
})
