/*
 * Drives the shop in a browser against a sandbox server, to check that home, category, cart and
 * product pages follow the one chosen store. A reply with `domainMode: 2` to the settings request
 * puts the shop into this mode, so it has to be planned before the home page opens; the last test
 * leaves it out and gets the whole mall. The choice is kept in the browser's `minCache` under
 * `store`, which some tests read or overwrite directly. Failures come from two sources: replies
 * planned in the sandbox, and routes that answer in the browser before a request reaches it.
 */
import type { Page } from '@playwright/test'
import { productAndSkuById, nearbyProducts, exampleProductIds } from '../../sandbox/world'
import {
  getFromServer,
  expect,
  recordToasts,
  openApp,
  openHome,
  openPage,
  openTab,
  pageNamed,
  postToServer,
  test,
  type Sandbox,
} from '../shopper'

test('the single-store shop begins with the nearest store, and all tabs follow the choice of another', async ({
  page,
  sandbox,
}) => {
  const path = '/membra-web/frontapi/common/appinfo/get'
  // The first request for the settings is refused, as when the services are overloaded for a moment.
  await sandbox.planResponse({ path, reply: { code: '1', message: '系统繁忙' } })
  // Comes second in the plan, so the app gets into the single-store mode only if it asks again
  // after the refusal.
  await sandbox.planResponse({ path, reply: { code: '0', data: { domainMode: 2 } } })
  await openHome(page)
  const home = pageNamed(page, 'Index')
  await home.getByRole('button', { name: '店铺: Lumeno自营旗舰店' }).tap()
  await page.getByRole('button', { name: /果园里鲜果旗舰店.*\d(km|公里)/ }).tap()
  await expect(home.getByRole('button', { name: '店铺: 果园里鲜果旗舰店' })).toBeVisible()
  await expect(home.getByText(/^果园里 /).first()).toBeVisible()
  // Has to follow the check for the new store's goods: a count of zero would also hold while the
  // list is still empty.
  await expect(home.getByText(/^花间集 /)).toHaveCount(0)

  await page.getByRole('navigation').getByText('分类').tap()
  const category = pageNamed(page, 'Category')
  await category
    .getByRole('button', { name: /果园里 / })
    .first()
    .tap()
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
})

test('each store’s cart recommends what this store sells, also when the shopper comes back to it', async ({
  page,
  sandbox,
}) => {
  const path = '/membra-web/frontapi/common/appinfo/get'
  await sandbox.planResponse({ path, reply: { code: '0', data: { domainMode: 2 } } })
  await openHome(page)
  const home = pageNamed(page, 'Index')
  const tiles = pageNamed(page, 'Cart').locator('.goods-tile')
  // Locators are looked up anew at each use, so this one can be defined before the cart is open
  // and serves for both visits.
  const fruit = tiles.filter({ hasText: '果园里 ' })
  const [first, other] = ['Lumeno自营旗舰店', '果园里鲜果旗舰店']
  await expect(home.getByRole('button', { name: `店铺: ${first}` })).toBeVisible()
  await openTab(page, 'Cart')
  // Waits until the cart has loaded recommendations for the first store, so that the later changes
  // meet a cart that is already filled.
  await expect(tiles.first()).toContainText('¥')
  // `from` must be the store chosen at the moment, since the button on the home page is found by
  // its name. Ends on the cart tab, where the callers check the tiles.
  const changeStore = async (from: string, to: string) => {
    await openTab(page, 'Index')
    await home.getByRole('button', { name: `店铺: ${from}` }).tap()
    await page.getByRole('button', { name: new RegExp(to) }).tap()
    // Without this wait, the cart could open before the change of store has taken effect.
    await expect(home.getByRole('button', { name: `店铺: ${to}` })).toBeVisible()
    await openTab(page, 'Cart')
  }
  await changeStore(first, other)
  await expect(fruit.first()).toBeVisible()
  await changeStore(other, first)
  // Retries until the tiles of the other store are gone, as the cart may still show them right
  // after the tab opens.
  await expect(fruit).toHaveCount(0)
})

test('a link to the goods of another store offers to change to it, and they come into its cart', async ({
  page,
  sandbox,
}) => {
  const path = '/membra-web/frontapi/common/appinfo/get'
  await sandbox.planResponse({ path, reply: { code: '0', data: { domainMode: 2 } } })
  await openHome(page)
  await expect(page.getByRole('button', { name: '店铺: Lumeno自营旗舰店' })).toBeVisible()
  await sandbox.logIn(page)
  const cherries = 1101030400
  await openPage(page, 'ProductDetail', { mpId: cherries })
  await pageNamed(page, 'ProductDetail').getByRole('button', { name: '加入购物车' }).last().tap()
  await page.getByRole('button', { name: '切换门店' }).tap()
  // Starts recording before the tap that causes the toast, which might otherwise vanish before the
  // test looks for it.
  const toasts = await recordToasts(page)
  await page.getByRole('dialog', { name: '选择商品规格' }).getByRole('button', { name: '加入购物车' }).tap()
  await expect.poll(toasts).toContain('添加成功')
  await openTab(page, 'Cart')
  await expect(pageNamed(page, 'Cart').getByRole('heading', { name: '果园里鲜果旗舰店' })).toBeVisible()
})

test('a live and a friend’s group ask before they lead to the checkout of another store', async ({ page, sandbox }) => {
  const path = '/membra-web/frontapi/common/appinfo/get'
  await sandbox.planResponse({ path, reply: { code: '0', data: { domainMode: 2 } } })
  await openHome(page)
  await expect(page.getByRole('button', { name: '店铺: Lumeno自营旗舰店' })).toBeVisible()
  await sandbox.logIn(page, { hasAddresses: true })
  // Matches by the question, so the same locator serves for the group's dialog and later for that
  // of the live.
  const dialog = page.getByRole('dialog').filter({ hasText: '切换到这家门店选购吗？' })

  await openPage(page, 'HermesCollageDetailShare', { code: 'T202601' })
  await page.getByRole('button', { name: '立即参团' }).tap()
  await dialog.getByRole('button', { name: '取消' }).tap()
  // Looks for dialogs of any kind, not just the question: after a refusal, nothing else may open
  // either.
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await openPage(page, 'Livestream', { liveId: 8001 })
  await page.getByRole('button', { name: /^直播商品/ }).tap()
  await page.getByRole('button', { name: '去抢购' }).first().tap()
  await expect(dialog).toContainText('该商品由“果园里鲜果旗舰店”出售')
  await dialog.getByRole('button', { name: '切换门店' }).tap()
  await expect(dialog).toHaveCount(0)
})

/** Refuses all requests for a store, as when the services are overloaded for a moment. */
const refuseRequestsForStore = (page: Page, id: unknown) =>
  page.route(
    ({ searchParams }) => searchParams.get('storeId') === String(id),
    (route) => route.fulfill({ json: { code: '1', message: '系统繁忙' } }),
  )
/**
 * Unlike a passing failure, a closed store gives a successful but empty list. Playwright asks the
 * newest route first, so the list route decides before the refusal, and `fallback` hands other
 * stores' requests on. The id is compared with `===` here, so it must have the type that the app
 * sends: 1008, not '1008'.
 */
async function closeStore(page: Page, id: unknown) {
  await refuseRequestsForStore(page, id)
  await page.route('**/search/frontapi/store/list', (route) =>
    route.request().postDataJSON().storeId === id
      ? route.fulfill({ json: { code: '0', data: { dataList: [] } } })
      : route.fallback(),
  )
}
/**
 * Gives `undefined` if no store has been stored yet, so callers first wait until the home page
 * shows one.
 */
const readChosenStoreId = (page: Page) => page.evaluate(() => window.$utils.minCache.get('store')?.storeId)

async function openSingleStore(page: Page, sandbox: Sandbox) {
  const path = '/membra-web/frontapi/common/appinfo/get'
  // Plans the reply for repeated requests, since a test that reloads the page makes the app start
  // again.
  await sandbox.planResponse({ path, times: 9, reply: { code: '0', data: { domainMode: 2 } } })
  await openHome(page)
  const home = pageNamed(page, 'Index')
  await expect(home.getByRole('button', { name: '店铺: Lumeno自营旗舰店' })).toBeVisible()
  return home
}

test('if the chosen store has closed for good, the shopper chooses another', async ({ page, sandbox }) => {
  const home = await openSingleStore(page, sandbox)
  // The id is read first, while the store is still open; the routes then affect only new requests,
  // hence the reload.
  await closeStore(page, await readChosenStoreId(page))
  await page.reload()
  await pageNamed(page, 'SelectStoreIndex')
    .getByRole('button', { name: /果园里鲜果旗舰店/ })
    .tap()
  await expect(home.getByText(/^果园里 /).first()).toBeVisible()
})

test('the chosen store stays chosen if its data fail to load for a moment', async ({ page, sandbox }) => {
  const home = await openSingleStore(page, sandbox)
  const store = await readChosenStoreId(page)
  await refuseRequestsForStore(page, store)
  // The wait begins before the reload, because a response that arrives earlier than the wait would
  // be missed.
  const response = page.waitForResponse('**/search/frontapi/store/list')
  await page.reload()
  await response
  // Lifts the refusal so that the tap on the retry button can succeed.
  await page.unrouteAll()
  await home.getByRole('button', { name: '重试' }).tap()
  await expect(home.getByText('本店热销榜')).toBeVisible()
  expect(await readChosenStoreId(page)).toBe(store)
})

test('a promotion’s page shows the amount of the chosen store’s cart, and leads to this cart', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openSingleStore(page, sandbox)
  await openPage(page, 'Hermes', { hermesId: 1 })
  const amount = '/frontier-trade-web/frontapi/cart/hermes/amount/get'
  // An array in `toMatchObject` must also match in length, so this expects exactly one request for
  // the amount. Query values are strings, hence '5' rather than 5.
  await expect.poll(() => sandbox.requests(amount)).toMatchObject([{ query: { businessType: '5' } }])
  await pageNamed(page, 'Hermes').getByRole('button', { name: '去购物车' }).tap()
  await expect(pageNamed(page, 'ExampleBackCart')).toBeVisible()
})

// Each case pairs goods with a region where they can't be bought. In the second, a nearby store's
// product is added with region 310115, then the shopper's location becomes 650102.
for (const [why, { storeId, skus }, regionCode] of [
  ['aren’t sold in the area', productAndSkuById(exampleProductIds.notSoldEverywhere)!.product, 310104],
  ['are of a store too far away', nearbyProducts[0], 650102],
] as const)
  test(`goods that ${why} can be deleted from the cart of the store`, async ({ page, sandbox }) => {
    const calls = '/frontier-trade-web/frontapi/cart'
    const ownCart = { businessType: 5, refId: storeId }
    await sandbox.logIn(page)
    await openSingleStore(page, sandbox)
    const detail = { storeMpId: skus[0].id, num: 1 }
    // Adds the goods through the server with a region other than the one under test, so that they
    // are in the cart before they become unavailable.
    await postToServer(page, `${calls}/add/update`, { ...ownCart, addAddress: { regionCode: 310115 }, detail })
    // The function runs in the browser, where the test's variables don't exist, so both values are
    // passed as an argument.
    await page.evaluate(
      ([storeId, regionCode]) => {
        window.$utils.minCache.set('store', { storeId })
        window.$utils.minCache.set('location', { regionCode })
      },
      [storeId, regionCode],
    )
    await openTab(page, 'Cart')
    const cart = pageNamed(page, 'Cart')
    await expect(cart.getByText('以下为暂不支持购买商品')).toBeVisible()
    await cart.getByRole('button', { name: '编辑' }).tap()
    await cart.getByRole('checkbox', { name: '全选' }).tap()
    await cart.getByRole('button', { name: '删除' }).last().tap()
    // Searches the whole reply as text, so an item is found at any depth. The cart is read with
    // the same store and region as the page uses.
    const readCartContents = async () =>
      JSON.stringify(await getFromServer(page, `${calls}/info/list`, { ...ownCart, regionCode }))
    await expect.poll(readCartContents).not.toContain('itemId')
  })

test('the whole mall still opens if a store where the shopper once scanned goods has closed', async ({ page }) => {
  await openApp(page)
  // The app must be open by now, since `$utils` belongs to its window. The home tab opens only
  // after the store is stored and closed.
  await page.evaluate(() => window.$utils.minCache.set('store', { storeId: 1008 }))
  await closeStore(page, 1008)
  await openTab(page, 'Index')
  await expect(pageNamed(page, 'Index').getByText('领券中心').first()).toBeVisible()
})
