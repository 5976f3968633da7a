/*
 * Holds back responses and checks what the shopper can do meanwhile: a busy button ignores taps,
 * but a loading mask doesn't block the way back.
 */
import { expect, holdRequests, namesOfOpenPages, pageNamed, recordToasts, test } from '../shopper'

const receiving = '/hermes-web/frontapi/common/user/coupon/receive'

test('a tapped button shows that its request runs, and until the response, taps on it do nothing', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/coupon/center')
  const button = page
    .locator('.coupon-card')
    .filter({ hasText: '大额满减券' })
    .getByRole('button', { name: '立即领取' })
  const toasts = await recordToasts(page)
  // Recorded toasts add up, so each round needs a message of its own. The second round shows that
  // the button works again after a failure.
  for (const message of ['系统繁忙', '请稍后再试']) {
    await sandbox.planResponse({ path: receiving, reply: { code: '1', message } })
    const respond = await holdRequests(page, receiving, 1)
    await button.tap()
    await expect(button).toHaveAttribute('aria-busy', 'true')
    await expect(button).toHaveCSS('-webkit-text-fill-color', 'rgba(0, 0, 0, 0)') // the spinner takes the place of the text
    await button.tap()
    // A negative y lies above the button's own box.
    await button.tap({ position: { x: 5, y: -5 } }) // the edge of the button, which lies on the card
    respond()
    await expect.poll(toasts).toContain(message)
    await expect(button).not.toHaveAttribute('aria-busy')
  }
  // Each round taps three times but sends one request. The open pages show that no tap fell
  // through to the card.
  expect(await sandbox.requests(receiving)).toHaveLength(2)
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'CouponCenter'])
})

test('while a service hangs, the shopper can leave a page that a loading mask covers', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-distribution/channel')
  // The returned function isn't kept, so the response never arrives.
  await holdRequests(page, '/receiptchannel/default/add')
  await page.getByRole('button', { name: '管理' }).last().tap()
  await page.getByRole('button', { name: '设置为默认收款方式' }).tap()
  await expect(page.getByText('加载中...')).toBeVisible()
  await pageNamed(page, 'MyDistributionChannel').getByRole('button', { name: '返回' }).tap()
  await expect(page.getByText('加载中...')).toBeHidden()
  expect(await namesOfOpenPages(page)).toEqual(['Index'])
})
