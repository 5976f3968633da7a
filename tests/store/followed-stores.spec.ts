/*
 * Checks what a shopper can do with a single store: follow it, move between its pages, and browse
 * its goods and categories. It also covers a store that doesn't exist and the choice of a store at
 * another address. Several tests open one store page over another and then go back, to see that
 * the lower page and the saved store id are right again. Replies that the sandbox wouldn't give by
 * itself are planned or rewritten before the page is loaded.
 */
import { failedResponse, expect, openPage, pageNamed, topPageQuery, test } from '../shopper'

test('a followed store appears among the favourites until it is unfollowed', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/store/index?storeId=1005')
  const store = pageNamed(page, 'Store')
  // Until the count is on the page, the pattern finds nothing and the result is NaN. NaN isn't
  // greater than 0, so the poll below keeps waiting, and the count taken afterwards is a real
  // number.
  const readFollowerCount = async () => Number(/(\d+)个粉丝/.exec(await store.innerText())?.[1])
  await expect.poll(readFollowerCount).toBeGreaterThan(0)
  const before = await readFollowerCount()
  // The match must be exact, because 已关注 contains 关注 as well.
  await store.getByRole('button', { name: '关注', exact: true }).tap()
  await expect(store.getByRole('button', { name: '已关注' })).toBeVisible()
  expect(await readFollowerCount()).toBe(before + 1)

  await openPage(page, 'StoreCollection')
  const list = pageNamed(page, 'StoreCollection')
  await expect(list.getByRole('heading', { name: '普通关注' })).toBeVisible()
  await list.getByRole('button', { name: '更多' }).tap()
  await list.getByRole('button', { name: '特别关注' }).tap()
  await expect(list.getByRole('heading', { name: '特别关注' })).toBeVisible()
  await expect(list.getByRole('heading', { name: '普通关注' })).toBeHidden()

  // The store's own page also shows that the shopper follows the store. After the shopper has stopped following it
  // there, the list is empty.
  await list.getByText('云织服饰旗舰店').tap()
  // The store is now open twice, below the list and above it, and this takes the upper one.
  const above = store.last()
  await above.getByText('云织服饰旗舰店').first().tap()
  await pageNamed(page, 'StoreDetail').getByRole('button', { name: '已关注' }).tap()
  await expect(pageNamed(page, 'StoreDetail').getByRole('button', { name: '关注', exact: true })).toBeVisible()
  await page.goBack()
  // The page that was opened before the change must show the old count again once it is uncovered.
  // The pattern yields text, hence the conversion of the number.
  await expect.poll(async () => /(\d+)个粉丝/.exec(await above.innerText())?.[1]).toBe(String(before))
  await page.goBack()
  await expect(list.getByText('收藏列表还是空的哦!')).toBeVisible()
})

test('a store’s tab bar changes between its pages, and customer service opens for the store on top', async ({
  page,
}) => {
  const readSavedStoreId = () => page.evaluate(() => localStorage.getItem('storeId'))
  await page.goto('/#/store/index?storeId=1005')
  // Picks the lowest store page by position, so the locator still means store 1005 after another
  // store has opened on top.
  const first = page.locator('[data-page=Store]').first()
  await first.getByRole('button', { name: '全部商品' }).tap()
  await expect(first.locator('.goods-tile').first()).toContainText('云织')
  await first.getByRole('button', { name: '店铺分类' }).tap()
  await expect(first.getByText('服饰内衣').first()).toBeVisible()

  await openPage(page, 'Store', { storeId: 1002, pageType: 'product' })
  const second = pageNamed(page, 'Store')
  await expect(second.locator('.goods-tile').first()).toContainText('果园里')
  expect(await readSavedStoreId()).toContain('1002')
  await page.goBack()
  await expect(first.getByText('服饰内衣').first()).toBeVisible()
  // Opening the second store has replaced the saved id, so going back must save the id of the
  // uncovered store again.
  await expect.poll(readSavedStoreId).toContain('1005')

  await first.getByRole('button', { name: '客服' }).tap()
  await expect.poll(() => topPageQuery(page)).toEqual({ redirect: 'MySobot', storeId: '1005' }) // the login page opens first
})

test('the “more” button of a store’s goods leads to goods of this store only', async ({ page }) => {
  // Passes on the real goods but claims that there are two pages of them, so that there is more to
  // show and the button appears.
  await page.route('**/module/product/list?*', async (route) => {
    const response = await (await route.fetch()).json()
    await route.fulfill({ json: { ...response, data: { ...response.data, totalPage: 2 } } })
  })
  await page.goto('/#/store/index?storeId=1005')
  await pageNamed(page, 'Store').getByRole('button', { name: '查看更多' }).tap()
  await expect(pageNamed(page, 'SearchResult').locator('.goods-info__name').first()).toContainText('云织')
})

for (const [layout, reply] of Object.entries({
  'there is none': { code: '0', data: null },
  'it fails to load': failedResponse,
}))
  test(`a store shows its categories without a layout by the retailer: ${layout}`, async ({ page, sandbox }) => {
    // Only requests of type 28 get this reply; the same path with another type is answered as
    // usual.
    await sandbox.planResponse({ path: '/api/frontapi/cms/page/release/get', query: { type: '28' }, reply })
    await page.goto('/#/store/category?storeId=1005')
    await pageNamed(page, 'StoreCategory').getByText('裙装', { exact: true }).tap()
    await expect(pageNamed(page, 'SearchResult').locator('.goods-info__name').first()).toContainText('云织')
  })

test('a link to a store that doesn’t exist says so', async ({ page }) => {
  await page.goto('/#/store/index?storeId=1')
  await expect(page.getByText('没有找到这家店铺')).toBeVisible()
  // These two checks come after the message has appeared. On a page that is still loading, they
  // would pass without proving anything.
  await expect(page.getByText('个粉丝')).toHaveCount(0)
  await expect(page.getByRole('button', { name: '店铺分类' })).toHaveCount(0)
})

test('a shopper without a store nearby can choose another address and a store there', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await sandbox.planResponse({ path: '/search/frontapi/store/list', reply: { code: '0', data: { dataList: [] } } })
  await page.goto('/#/select-store/index')
  const chooser = pageNamed(page, 'SelectStoreIndex')
  // With no store chosen yet, the page offers no way back.
  await expect(chooser.getByRole('button', { name: '返回' })).toHaveCount(0)
  await chooser.getByRole('button', { name: '选择地址' }).tap()
  await pageNamed(page, 'Position').getByText('世纪大道100号').first().tap()
  await chooser.getByText('Lumeno自营旗舰店').tap()
  await expect(pageNamed(page, 'Index')).toBeVisible()
  // If nothing was saved, the empty object makes the comparison below fail with a list of the
  // absent keys.
  const store = await page.evaluate(() => window.$utils.minCache.get('store') ?? {})
  // Sorting makes the order of the keys irrelevant, but the set must match exactly: an additional
  // field fails the test just as an absent one does.
  expect(Object.keys(store).toSorted()).toEqual(['address', 'channelCode', 'logoUrl', 'storeId', 'storeName'])
})
