/*
 * Browser tests for the search among a member's orders and for the order list limited to scan
 * shopping. A member logs in before each test. The tests then drive the page as a shopper would,
 * and read the requests recorded by the sandbox to check which filters the app sent with them.
 */
import { expect, namesOfOpenPages, test, topPageName } from '../shopper'

const listPath = '/oms-api/frontapi/myorder/query/list'

test.beforeEach(async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
})

test('the search for orders finds them by product, and remembers the words', async ({ page, sandbox }) => {
  // Some services list the same product once for each order.
  const data = ['A2', 'A1'].map((orderCode) => ({ mpId: 1, mpName: '每周的牛奶', picUrl: '', orderCode }))
  // Both entries have mpId 1 and differ only in their order code, so the app has to merge them
  // into the one button counted below.
  await sandbox.planResponse({
    path: '/oms-api/frontapi/myorder/product/bought/list',
    reply: { code: '0', data, total: 2 },
  })
  await page.goto('/#/my-order/list')
  await page.getByRole('button', { name: '搜索我的订单' }).tap()
  const field = page.getByPlaceholder('搜索我的订单')
  const search = page.getByRole('button', { name: '搜索', exact: true })
  const orders = page.locator('.page').last().getByRole('article')
  await expect(page.getByRole('heading', { name: '我买过的' })).toBeVisible()
  await expect(page.getByRole('button', { name: '每周的牛奶' })).toHaveCount(1)
  // The first word is searched again at the end. The remembered words must therefore show it once
  // and not twice.
  for (const word of ['大闸蟹', '没有这样的商品', '大闸蟹']) {
    await field.fill(word)
    await search.tap()
    if (word === '大闸蟹') await expect(orders.first()).toContainText(word)
    else await expect(page.getByText('没有筛选到相关订单')).toBeVisible()
  }
  // List requests without a keyword go to the same path, so only those with frontKeyword count
  // here. The first one left belongs to the first search.
  const [{ query }] = (await sandbox.requests(listPath)).filter(({ query }) => query.frontKeyword)
  expect(query).toMatchObject({ excludeOrderSourceList: '17,7', currentPage: '1', itemsPerPage: '10' })

  await page.goBack()
  await page.getByRole('button', { name: '搜索我的订单' }).tap()
  const words = page.getByRole('radio')
  await expect(words).toHaveText(['大闸蟹', '没有这样的商品'])
  await words.first().tap()
  await expect(field).toHaveValue('大闸蟹')
  await expect(orders.first()).toContainText('大闸蟹')
})

test('the list of scan-shopping orders has only four tabs, and its back button leads to scan shopping', async ({
  page,
  sandbox,
}) => {
  await page.goto('/#/my-order/list?source=7')
  await expect(page.getByRole('tab')).toHaveText(['全部', '待付款', '已完成', '已取消'])
  // Comparing with a whole array also checks that the list was requested exactly once.
  await expect
    .poll(async () => (await sandbox.requests(listPath)).map(({ query }) => query.orderSourceList))
    .toEqual(['7'])
  await page.getByRole('button', { name: '返回' }).tap()
  // If no store is chosen yet, the page of the scanner leads to the choice of a store.
  await expect.poll(() => topPageName(page)).toMatch(/ScanShopping/i)
  expect(await namesOfOpenPages(page)).not.toContain('MyOrderList')
})
