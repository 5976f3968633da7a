/*
 * Exercises the order list: cancelling from it, swiping between its tabs, the pre-sale banner, the
 * filter, and its state after the shopper returns from another page. Most of the orders are real
 * ones in the sandbox; replies are planned or routed where a failure, a count or a group purchase
 * is needed. Several tests compare the number of recorded requests, since a list that looks right
 * may still have been loaded too often or have sent a needless cancellation.
 */
import type { Page } from '@playwright/test'
import { drag, expect, openPage, pageNamed, test, topPageName } from '../shopper'
import { placeOrder } from './place-order'

const name = '直筒牛仔裤'
const listPath = '/oms-api/frontapi/myorder/query/list'
const detailPath = '/oms-api/frontapi/myorder/detail/get'
const cancelPath = '/oms-api/frontapi/myorder/order/cancel/update'

test.beforeEach(async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
})

/**
 * Expects the dialog to be open already. It first confirms without a reason, which must bring up
 * the hint, then picks one and confirms again. It ends on the page headed 订单已取消, so callers have
 * to go back from there themselves.
 */
async function cancelOrder(page: Page) {
  const dialog = page.getByRole('dialog', { name: '取消订单' })
  await dialog.getByRole('button', { name: '确定取消' }).tap()
  await expect(page.getByText('请选择取消原因')).toBeVisible()
  await dialog.getByText('不想买了').tap()
  await dialog.getByRole('button', { name: '确定取消' }).tap()
  await expect(page.getByRole('heading', { name: '订单已取消' })).toBeVisible()
}

test('an unpaid order can be cancelled in the list, even if its details fail to load', async ({ page, sandbox }) => {
  // Five different products in one order make a row of pictures too wide for the screen, so that
  // the last can be reached only by swiping.
  await placeOrder(page, { 印花纯棉T恤: 1, 麦饭石不粘平底锅: 1, 鸡翅木筷子: 1, 玻璃密封罐: 1, 手工拉面: 1 })
  const { orderCode } = await placeOrder(page, { [name]: 1 })
  await page.goto('/#/my-order/list?status=1010')
  const several = page.getByRole('article').filter({ hasText: '共5件' })
  await expect(several.getByRole('button', { name: /印花纯棉T恤.*手工拉面.*共5件/ })).toBeVisible()
  const { x, y } = (await several.locator('img').first().boundingBox())!
  // Moves the finger 230 px to the left, 30 px below the top edge of the pictures. This has to
  // scroll the row and not change the tab.
  await drag(page, [x + 250, y + 30], [x + 20, y + 30])
  await expect(several.locator('img').last()).toBeInViewport({ ratio: 0.9 })
  await several.getByText('待付款').tap()
  await expect(page.getByRole('heading', { name: '待付款' })).toBeVisible()
  await page.goBack()

  const order = page.getByRole('tabpanel', { name: '待付款' }).getByRole('article').filter({ hasText: name })
  await order.getByRole('button', { name: '取消订单' }).tap()
  // The app checks the order's details before it cancels the order. If they can't be loaded, the order is still
  // cancelled.
  await sandbox.planResponse({ path: detailPath, reply: { code: '1', message: '系统繁忙' } })
  await cancelOrder(page)
  await page.goBack()
  await expect(order).toHaveCount(0)
  expect((await sandbox.requests(cancelPath)).map(({ body }) => body.orderCode)).toEqual([orderCode])

  await page.getByRole('tab', { name: '已取消' }).tap()
  await expect(page.getByRole('tabpanel', { name: '已取消' }).getByText(name).first()).toBeVisible()

  // A swipe to the right leads to the tab before, here from 已取消 to 已完成.
  await drag(page, [100, 400], [320, 420])
  await expect(page.getByRole('tab', { name: '已完成' })).toHaveAttribute('aria-selected', 'true')
  // Runs 200 px upwards but only 40 px sideways, so it must count as scrolling. Had it changed the
  // tab, the next swipe to the left would not end on 已取消.
  await drag(page, [200, 600], [240, 400])
  await drag(page, [320, 400], [100, 420])
  await expect(page.getByRole('tab', { name: '已取消' })).toHaveAttribute('aria-selected', 'true')
})

test('the banner about unpaid pre-sale orders shows their current number, and disappears with the last one', async ({
  page,
}) => {
  let count = 2
  // The handler reads `count` at each request, so a later change of the variable shows up in the
  // next reply.
  await page.route('**/count/presell/get*', (route) => route.fulfill({ json: { code: '0', data: { count } } }))
  await page.goto('/#/my-order/list?status=1010')
  const banner = pageNamed(page, 'MyOrderList').getByRole('button', { name: /^预售订单/ })
  // The loop assigns the outer `count` and declares no new one. It shows 2, is lowered to 1 while
  // another page covers the list, and is then set to 1 by the second round; that round lowers it
  // to 0, for which the banner must vanish. Lowering it before going back matters, as the return
  // is what makes the app ask again.
  for (count of [2, 1]) {
    await expect(banner).toContainText(`预售订单 ${count} 笔待支付`)
    await openPage(page, 'AboutUs')
    count--
    await page.goBack()
  }
  await expect(banner).toHaveCount(0)
})

test('an order that was just paid on another phone isn’t cancelled, and shows its new state', async ({
  page,
  sandbox,
}) => {
  const { orderCode } = await placeOrder(page, { [name]: 1 })
  await page.goto('/#/my-order/list')
  const order = page.getByRole('tabpanel', { name: '全部' }).getByRole('article')
  await order.getByRole('button', { name: '取消订单' }).tap()
  const dialog = page.getByRole('dialog', { name: '取消订单' })
  await dialog.getByText('不想买了').tap()

  // Pays after the dialog was opened, so the page still holds the old state when the shopper
  // confirms.
  await sandbox.press('orders', orderCode, '付款')
  await dialog.getByRole('button', { name: '确定取消' }).tap()
  await expect(page.getByText('订单状态已变化')).toBeVisible()
  await expect(dialog).toBeHidden()
  await expect(order).toContainText('待发货')
  // The app has to notice the payment by its check beforehand. A cancellation that was sent and
  // then refused would fail here.
  expect(await sandbox.requests(cancelPath)).toEqual([])
})

test('the order list keeps its scroll position while an order is cancelled on the order’s page', async ({
  page,
  sandbox,
}) => {
  // Enough orders for a list of at least three pages, as the third is waited for below.
  await Promise.all(Array.from({ length: 26 }, () => placeOrder(page, { [name]: 1 })))
  await page.goto('/#/my-order/list')
  const orders = page.getByRole('tabpanel', { name: '全部' }).getByRole('article')
  // The scroll position belongs to an element of the topmost page, not to the window, so it is
  // read through the app's own stack of pages. It is undefined if that page has no scroller.
  const readScrollTop = () => page.evaluate(() => window.$utils.router.pages.at(-1)?.scroller.value?.scrollTop)
  const scrollBy = (distance: number) =>
    page.evaluate((distance) => window.$utils.router.pages.at(-1)?.scroller.value?.scrollBy(0, distance), distance)
  await expect(orders.first()).toBeVisible()
  // Scrolls on every 100 ms until the third page has been requested, because the list grows longer
  // only as its pages arrive.
  await expect(async () => {
    await scrollBy(600)
    expect((await sandbox.requests(listPath)).map(({ query }) => query.currentPage)).toContain('3')
  }).toPass({ intervals: [100] })

  const middle = orders.getByText(name).nth(6)
  await middle.scrollIntoViewIfNeeded()
  // Read after scrolling the order into view and before the tap, so this is the position to which
  // the list must return exactly.
  const before = await readScrollTop()
  const { x, y } = (await middle.boundingBox())!
  await middle.tap()
  await expect(page.getByRole('heading', { name: '待付款' })).toBeVisible()
  // The list may still be sliding away beneath the order's page, so only that page is searched for the button.
  await pageNamed(page, 'MyOrderDetail').getByRole('button', { name: '取消订单' }).tap()
  await cancelOrder(page)
  const requestCount = (await sandbox.requests(listPath)).length
  await page.goBack()
  await expect(page.getByRole('heading', { name: '已取消', exact: true })).toBeVisible()
  await page.goBack()

  await expect.poll(() => topPageName(page)).toBe('MyOrderList')
  // Looks up the article that now lies 5 px inside the corner where the tapped name was. This
  // shows that the cancelled order is still at its old place, which an equal scrollTop alone
  // wouldn't prove.
  const orderAtSamePoint = () =>
    page.evaluate(([x, y]) => document.elementFromPoint(x, y)?.closest('article')?.textContent, [x + 5, y + 5])
  await expect.poll(orderAtSamePoint).toContain('已取消')
  expect(await readScrollTop()).toBe(before)
  // One request more is allowed for bringing the list up to date. Loading all the pages again from
  // the start would need at least three.
  expect(await sandbox.requests(listPath)).toHaveLength(requestCount + 1)
  expect(await sandbox.requests(cancelPath)).toHaveLength(1)
})

test('the order list can be filtered by last year, and shows how many members a group still needs', async ({
  page,
  sandbox,
}) => {
  await page.goto('/#/my-order/list')
  // Waits for the empty list first, so that the unfiltered loading is over before the filter is
  // used.
  await expect(page.getByText('没有筛选到相关订单').first()).toBeVisible()
  const row = {
    orderCode: 'A1',
    storeName: '知味堂',
    orderStatus: 1050,
    orderSource: 1,
    orderSourceCode: '202601',
    deliveryVO: { deliveryStatus: 0, describe: '' },
  }
  // The group is found by its code, a number here but a string in the order's orderSourceCode.
  // With 2 of 3 members, 3 - 2 = 1 is still needed, hence 还差1人成团.
  const group = { code: 202601, status: 1, targetMembers: 3, currentMembers: 2 }
  await sandbox.planResponse({ path: listPath, query: { yearsAgo: '1' }, reply: { code: '0', data: [row] } })
  await sandbox.planResponse({ path: '/hermes-web/frontapi/collage/info/get', reply: { code: '0', data: [group] } })
  await page.getByRole('button', { name: '筛选' }).tap()
  const filter = page.getByRole('dialog', { name: '筛选' })
  await filter.getByRole('radio', { name: '去年' }).tap()
  // Comparing with a list of one text also checks that no second radio button is selected.
  await expect(filter.getByRole('radio', { checked: true })).toHaveText(['去年'])
  await filter.getByRole('button', { name: '确定' }).tap()

  const order = page.getByRole('article')
  await expect(order).toContainText('还差1人成团')
  await expect(order.getByRole('button', { name: /^$/ })).toHaveCount(0)
  const { query } = (await sandbox.requests(listPath)).at(-1)!
  // The choice of a past year replaces a limit in months, so the request must not carry both.
  expect(query).not.toHaveProperty('lastMonths')
})
