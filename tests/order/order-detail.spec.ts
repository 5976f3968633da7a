import { expect, holdRequests, openPage, pageNamed, postToServer, recordToasts, test, topPageName } from '../shopper'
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
  await expect(page.getByRole('heading', { name: '已取消', exact: true })).toBeVisible()

  await page.getByRole('button', { name: '删除订单' }).tap()
  await page.getByRole('button', { name: '删除', exact: true }).tap()
  await expect.poll(() => topPageName(page)).toBe('MyOrderList')
  await expect(inList).toHaveCount(0)
})

for (const [name, call, ...steps] of [
  ['取消订单', '/myorder/order/cancel/update'],
  ['确认收货', '/myorder/order/confirm/update', '付款', '发货'],
])
  test(`the button ${name} is busy until the response, works again after a refusal, and holds nobody on the page`, async ({
    page,
    sandbox,
  }) => {
    const { orderCode } = await placeOrder(page, { 手工拉面: 1 })
    await sandbox.press('orders', orderCode, ...steps)
    await page.goto('/#/my-order/list')
    const inList = pageNamed(page, 'MyOrderList').getByRole('article')
    await expect(inList).toBeVisible()
    await openPage(page, 'MyOrderDetail', { orderCode })
    const button = pageNamed(page, 'MyOrderDetail').getByRole('button', { name })
    const dialog = page.getByRole('dialog', { name })
    const toasts = await recordToasts(page)
    async function answerQuestion() {
      const respond = await holdRequests(page, call, 1)
      const request = page.waitForRequest(`**${call}`)
      await button.tap()
      if (!steps.length) await dialog.getByText('不想买了').tap()
      await dialog.getByRole('button', { name: /^确定/ }).tap()
      await expect(dialog).toBeHidden()
      await request
      await button.tap()
      await expect(dialog).toBeHidden()
      await expect(button).toHaveAttribute('aria-busy')
      return respond
    }
    await sandbox.planResponse({ path: `/oms-api/frontapi${call}`, reply: { code: '1', message: '系统繁忙' } })
    ;(await answerQuestion())()
    await expect.poll(toasts).toContain('系统繁忙')
    await expect(button).not.toHaveAttribute('aria-busy')
    const respond = await answerQuestion()
    await page.goBack()
    await expect.poll(() => topPageName(page)).toBe('MyOrderList')
    respond()
    await expect.poll(toasts).toContain(steps.length ? '已确认收货' : '订单已取消')
    await expect(inList).toContainText(steps.length ? '已完成' : '已取消')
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

  await postToServer(page, cancelPath, { orderCode })
  await sandbox.planResponse({ path: cancelPath, reply: { code: '1', message: '订单已不能取消' } })
  await dialog.getByRole('button', { name: '确定取消' }).tap()
  await expect(page.getByText('已取消', { exact: true })).toBeVisible()
  await expect(dialog).toHaveCount(0)

  await openPage(page, 'OrderConfirmPaySuccess', { orderCode })
  const result = pageNamed(page, 'OrderConfirmPaySuccess')
  await expect(result.getByText('订单已取消')).toBeVisible()
  await expect(result.getByText('金额')).toHaveCount(0)
})
