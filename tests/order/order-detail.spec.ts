/*
 * Follows the cancelling of an order from its own page: the normal course up to deletion, going
 * back before the server has answered, and a refusal because the order was cancelled elsewhere.
 * The login in beforeEach comes first, then each test places its own order. What counts is that
 * the order's page, the list beneath it and the payment result agree with the server.
 */
import { expect, holdRequests, openPage, pageNamed, postToServer, test, topPageName } from '../shopper'
import { placeOrder } from './place-order'

const name = '手工拉面'

const cancelPath = '/oms-api/frontapi/myorder/order/cancel/update'

test.beforeEach(async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
})

test('an order can be cancelled and deleted on its page, and then disappears from the list', async ({ page }) => {
  const { orderCode } = await placeOrder(page, { [name]: 1 })
  await page.goto('/#/my-order/list?status=1010')
  const inList = page.getByRole('tabpanel', { name: '待付款' }).getByRole('article').filter({ hasText: name })
  await inList.getByText(name).tap()
  await expect(page.getByText(orderCode)).toBeVisible()
  await expect(page.getByText(/需支付:￥.*后自动取消/)).toBeVisible()

  await pageNamed(page, 'MyOrderDetail').getByRole('button', { name: '取消订单' }).tap()
  const dialog = page.getByRole('dialog', { name: '取消订单' })
  await dialog.getByText('不想买了').tap()
  await dialog.getByRole('button', { name: '确定取消' }).tap()
  await expect(page.getByRole('heading', { name: '订单已取消' })).toBeVisible()
  await page.goBack()
  // Role names match parts of a text by default. Without exact, the heading 订单已取消 of the page just
  // left would match as well.
  await expect(page.getByRole('heading', { name: '已取消', exact: true })).toBeVisible()

  await page.getByRole('button', { name: '删除订单' }).tap()
  await page.getByRole('button', { name: '删除', exact: true }).tap()
  await expect.poll(() => topPageName(page)).toBe('MyOrderList')
  await expect(inList).toHaveCount(0)
})

// Cancelling sends two requests in turn, first a check of the order, then the cancellation. One
// test is made for each, with that request held.
for (const [what, path] of [
  ['the order is checked', '/oms-api/frontapi/myorder/detail/get'],
  ['it is cancelled', cancelPath],
])
  test(`the list shows that an order is cancelled, even if the buyer has gone back while ${what}`, async ({ page }) => {
    const { orderCode } = await placeOrder(page, { [name]: 1 })
    await page.goto('/#/my-order/list')
    const order = pageNamed(page, 'MyOrderList').getByRole('article')
    await expect(order).toContainText('待付款')
    await openPage(page, 'MyOrderDetail', { orderCode })
    const cancelButton = pageNamed(page, 'MyOrderDetail').getByRole('button', { name: '取消订单' })
    const dialog = page.getByRole('dialog', { name: '取消订单' })
    await cancelButton.tap()
    await dialog.getByText('不想买了').tap()
    const respond = await holdRequests(page, path)
    // Starts to listen before the tap, as a request sent at once would otherwise be missed.
    const request = page.waitForRequest(`**${path}*`)
    await dialog.getByRole('button', { name: '确定取消' }).tap()
    await request
    await cancelButton.tap()
    await expect(dialog).toBeHidden()
    await page.goBack()
    await expect.poll(() => topPageName(page)).toBe('MyOrderList')
    // Released only when the list is on top, so the reply reaches the app after the shopper has
    // left the page that asked for it.
    respond()
    await expect(order).toContainText('已取消')
  })

test('if cancelling an order is refused, its page shows that it was already cancelled on another phone', async ({
  page,
  sandbox,
}) => {
  const { orderCode } = await placeOrder(page, { [name]: 1 })
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  await page.getByRole('button', { name: '取消订单' }).tap()
  const dialog = page.getByRole('dialog', { name: '取消订单' })
  await dialog.getByText('不想买了').tap()

  // Cancels the order on the server while the page still takes it for unpaid. It precedes the
  // planned refusal, which is meant for the app's own request.
  await postToServer(page, cancelPath, { orderCode })
  await sandbox.planResponse({ path: cancelPath, reply: { code: '1', message: '订单已不能取消' } })
  await dialog.getByRole('button', { name: '确定取消' }).tap()
  await expect(page.getByText('已取消', { exact: true })).toBeVisible()
  await expect(dialog).toHaveCount(0)

  await openPage(page, 'OrderConfirmPaySuccess', { orderCode })
  const result = pageNamed(page, 'OrderConfirmPaySuccess')
  await expect(result.getByText('订单已取消')).toBeVisible()
  // The page for a successful payment must show neither success nor an amount for a cancelled
  // order.
  await expect(result.getByText('金额')).toHaveCount(0)
})
