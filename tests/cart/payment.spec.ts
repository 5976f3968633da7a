/*
 * Checks the cashier and the payment result when the browser, the back end and the payment
 * provider disagree about an order, or when the shopper leaves early. The tests reach the cashier
 * through the checkout, as a shopper does, and take the order's code from the URL of the top page.
 * Route handlers and held requests set the order in which news arrives, so they are installed
 * before the tap that triggers the request. The checks look at the page on top, the stack of open
 * pages and the recorded toasts.
 */
import {
  expect,
  holdRequests,
  recordToasts,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  test,
  topPageName,
} from '../shopper'
import { productByName } from '../../sandbox/world/goods/goods'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { openCheckoutOf, openCheckoutFromProduct } from './buying'

test('the app shows an order as paid only if the back end confirms it, whatever the URL or the payment page says', async ({
  page,
  sandbox,
}) => {
  // This one test walks through many pages and several payments, which can take longer than
  // Playwright's default limit.
  test.setTimeout(120_000)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutFromProduct(page, exampleProductIds.plain)
  await page.getByText('提交订单').tap()

  const pay = page.getByRole('button', { name: /^微信支付 ¥/ })
  // Toasts vanish by themselves, so recording starts before the tap that causes them.
  const toasts = await recordToasts(page)
  await pay.tap()
  await page.getByRole('button', { name: '取消支付' }).tap()
  await expect.poll(toasts).toContain('您的订单支付已取消')
  expect(await topPageName(page)).toBe('OrderConfirmCashier')

  const { orderCode } = await topPageQuery(page)
  // A second page of the same context shares the login, while the cashier in `page` stays open for
  // the later steps.
  const result = await page.context().newPage()
  // The order is still unpaid after the cancelled payment, yet the URL claims success and an
  // amount. Neither may be believed.
  await result.goto(`/#/order-confirm/pay-success?orderCode=${orderCode}&status=success&orderAmount=1`)
  await expect(result.getByText('支付失败')).toBeVisible()
  await result.goto('/#/order-confirm/pay-success?orderCode=261200000000000&status=success&orderAmount=1')
  await expect(result.getByText('订单不存在')).toBeVisible()
  await expect(result.getByText('实付金额')).toHaveCount(0)
  // No order code at all, and the code of an unknown order. The amount in the second URL must not
  // appear as a price.
  for (const query of ['', '?orderCode=261200000000000&orderAmount=1']) {
    await result.goto(`/#/order-confirm/cashier${query}`)
    const cashier = pageNamed(result, 'OrderConfirmCashier')
    await expect(cashier).toContainText('订单不存在')
    await expect(cashier).not.toContainText(/支付结果确认中|¥/)
  }
  await result.close()

  await page.goBack()
  await page.getByRole('button', { name: '确认离开' }).tap()
  await page.getByRole('button', { name: '去支付' }).tap()

  // Delays the payment provider's notice, so that it reaches the back end after the shopper has returned. Until then,
  // the shopper must not be asked to pay again.
  const request = page.waitForRequest('**/payment-web/notice')
  // Answers the notice in the browser, so the back end doesn't learn of the payment yet.
  await page.route('**/payment-web/notice', (route) => route.fulfill(), { times: 1 })
  await pay.tap()
  await page.getByRole('button', { name: '支付成功' }).tap()
  await expect(page.getByText('支付结果确认中')).toBeVisible()
  await expect(pay).toHaveAttribute('aria-disabled', 'true')
  await page.goBack()
  await page.getByRole('button', { name: '去支付' }).tap()
  await expect(page.getByText('支付结果确认中').last()).toBeVisible()
  // Delivers the intercepted notice late, with the same form fields. The open page must then move
  // on to the paid result by itself.
  await page.request.post('/payment-web/notice', { form: (await request).postDataJSON() })
  await expect(page.getByText('实付金额')).toBeVisible()
  // A step back leads to the list of orders, never to the checkout of goods that are already bought.
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail', 'MyOrderList', 'OrderConfirmPaySuccess'])
  await page.getByRole('button', { name: '完成' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail', 'MyOrderList'])
})

test('the cashier waits until the new order is ready, and closes when another phone pays it', async ({
  page,
  sandbox,
}) => {
  let responseCount = 0
  await page.route('**/cashier/gateway/get', async (route) => {
    const { data, ...reply } = await (await route.fetch()).json()
    // The counter is still unchanged here, so the first reversed list is that of the third
    // response.
    if (responseCount > 1) data.payGatewayList?.reverse()
    // The first response comes out empty, because `responseCount++` yields 0. Later ones pass
    // their data on once it has an amount, so the cashier has to ask again until the order is
    // ready.
    await route.fulfill({ json: { ...reply, data: responseCount++ && data.orderAmount ? data : {} } })
  })
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutFromProduct(page, exampleProductIds.plain)
  await page.getByText('提交订单').tap()
  const pay = page.getByRole('button', { name: /^微信支付 ¥/ })
  await expect(pay).toBeVisible()
  // Waits for the third response, the first with the channels in reverse order.
  await expect.poll(() => responseCount).toBeGreaterThan(2)
  await expect(page.getByRole('radio').first()).toHaveText(/支付宝/)
  // Alipay now leads the list, but the button still says WeChat Pay: a refresh must not change the
  // shopper's choice.
  await expect(pay).toBeVisible()
  const { orderCode } = await topPageQuery(page)
  await sandbox.press('orders', orderCode, '付款')
  await expect(page.getByText('支付成功')).toBeVisible()
})

test('leaving the cashier before the order’s details have loaded opens the list of orders', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutFromProduct(page, exampleProductIds.plain)
  // Installed before the order is submitted, so that the request for its details can't slip
  // through. `respond` releases it later.
  const respond = await holdRequests(page, '/myorder/detail/get')
  await page.getByText('提交订单').tap()
  await expect(page.getByRole('button', { name: /^微信支付 ¥/ })).toBeVisible()
  await page.goBack()
  const toasts = await recordToasts(page)
  await page.getByRole('button', { name: '确认离开' }).tap()
  // Leaving has to wait for the details, and the shopper is told so. The requests are released
  // after this has been seen.
  await expect.poll(toasts).toContain('加载中...')
  respond()
  await expect.poll(() => topPageName(page)).toBe('MyOrderList')
})

test('leaving the cashier shows the new unpaid order, even if the list of orders had another filter', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  // Neighbours' purchases (`source` 17) have their own list of orders.
  for (const [params, hasReloaded] of [
    [{ status: '1060' }, false],
    [{ status: '1060' }, true],
    [{ status: '1010', source: '17' }, false],
  ] as const) {
    await openApp(page)
    // Puts a list with an unsuitable filter into the stack of pages. Going back from the cashier
    // must not simply reveal it.
    await openPage(page, 'MyOrderList', params)
    await openCheckoutOf(page, productByName('手工拉面'))
    await page.getByText('提交订单').tap()
    const pay = page.getByRole('button', { name: /^微信支付 ¥/ })
    await expect(pay).toBeVisible()
    // A reload discards what the app held in memory, so this round shows that leaving works
    // without it.
    if (hasReloaded) await page.reload()
    await expect(pay).toBeVisible()
    await page.goBack()
    await page.getByRole('button', { name: '确认离开' }).tap()
    // Unpaid orders of earlier rounds remain, so from the second round on there can be several
    // such buttons.
    await expect(pageNamed(page, 'MyOrderList').getByRole('button', { name: '去支付' }).first()).toBeVisible()
  }
})
