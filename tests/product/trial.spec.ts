/*
 * Follows a trial from its page to the checkout, past its end, and through a failed change of
 * variant. The tests take the address from the first trial that the list service returns, so they
 * depend on that list having at least one row. Replies are replaced only where a test needs a
 * certain end time or a failure.
 */
import type { APIRequestContext } from '@playwright/test'
import { expect, test } from '../shopper'

/**
 * Destructures the first row, so an empty list throws here and not later in the test. The id
 * becomes a string because the checkout's parameters are compared with it strictly.
 */
async function loadFirstTrial(request: APIRequestContext) {
  const { data } = await (await request.get('/hermes-web/frontapi/trial/mp/list')).json()
  const [{ mpId, hermesId }] = data
  return { hermesId: String(hermesId), address: `/#/product/trial?mpId=${mpId}&hermesId=${hermesId}` }
}

test('applying for a trial opens the checkout with this trial', async ({ page, sandbox, request }) => {
  await sandbox.logIn(page)
  const { hermesId, address } = await loadFirstTrial(request)
  await page.goto(address)
  await expect(page.getByText(/\d人已申请/)).toBeVisible()
  const apply = page.getByRole('button', { name: '申请试用' })
  await apply.tap()
  await page.getByRole('dialog').getByRole('button', { name: '申请试用' }).tap()
  await expect
    .poll(() => page.evaluate(() => window.$utils.minCache.get('OrderConfirmParams')))
    .toMatchObject({ businessType: 6, mpList: [{ num: 1, mainHermesId: hermesId }] })
})

test('a trial that ends while its page is open can no longer be applied for', async ({ page, request, sandbox }) => {
  const now = await sandbox.now()
  // The clock is installed before the page loads, so that the page's timers run on it from the
  // start.
  await page.clock.install()
  // The trial ends 600 seconds after the sandbox's present time. The jump of 660 seconds below
  // therefore passes the end by one minute.
  await page.route('**/trial/hermes/get*', (route) =>
    route.fulfill({ json: { code: '0', data: { storeLimit: 5, applyNum: 0, now, endTime: now + 600_000 } } }),
  )
  await page.goto((await loadFirstTrial(request)).address)
  const apply = page.getByRole('button', { name: '申请试用' })
  await expect(apply).toBeVisible()
  // Waits for all responses. A later one would set the app's clock back to the server's time, and the trial wouldn't
  // end.
  await page.waitForLoadState('networkidle')
  await page.clock.fastForward(660_000)
  await expect(page.getByText('该活动已结束！')).toBeVisible()
  await expect(apply).toHaveCount(0)
  await expect(page.getByText('0人已申请')).toBeVisible()
})

test('if another variant’s trial fails to load, the page shows no data of the earlier one, and can load again', async ({
  page,
  request,
  sandbox,
}) => {
  await page.goto((await loadFirstTrial(request)).address)
  const applied = page.getByText(/\d人已申请/)
  await page.getByRole('button', { name: '申请试用' }).tap()
  const sheet = page.getByRole('dialog')
  await expect(sheet.getByText('已选')).toBeVisible()
  const reply = { code: '1', message: '系统繁忙' }
  // Planned only after the first trial has loaded, so that the refusal meets the request for the
  // other variant. The later retry counts on the plan being used up by then.
  await sandbox.planResponse({ path: '/hermes-web/frontapi/trial/hermes/get', reply })
  await sheet.getByText('10斤装').tap()
  await expect(applied).toHaveCount(0)
  await page.goBack()
  await page.getByRole('button', { name: '重试' }).tap()
  await expect(applied).toBeVisible()
})
