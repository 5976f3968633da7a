/*
 * Checks what remains on the phone when a login ends, by logout or by expiry, and who gets to see
 * it. After a logout nothing of the member may be left, neither on the page nor in storage. After
 * an expiry, open pages and typed text come back, but only if the same member logs in again.
 * `namesOfOpenPages` shows which pages have survived.
 */
import {
  expireLogin,
  expect,
  openApp,
  openPage,
  openTab,
  pageNamed,
  namesOfOpenPages,
  expireAndRenewLogin,
  test,
} from '../shopper'

const cartList = '/frontier-trade-web/frontapi/cart/info/list'

test('a logout deletes the member’s data from the phone, and the next member finds an empty cart', async ({
  page,
  sandbox,
}) => {
  const line = { itemId: 1, storeMpId: 1, chineseName: '林小满的茶杯', price: 9, num: 1 }
  const store = { storeId: 1, storeName: '自营', cartStoreHermesList: [{ itemList: [line] }] }
  // The reply is planned for one request, so the next member's cart comes from the server.
  await sandbox.planResponse({ path: cartList, reply: { code: '0', data: { cartStoreList: [store] } } })
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openApp(page)
  await page.evaluate(() => {
    const { minCache } = window.$utils
    const owner = { id: 90017, userName: '林小满', mobile: '13800000000', detailAddress: '天平路320弄' }
    // Adds the member's details to the stored location and keeps its other fields. This gives the
    // search below something that a logout could overlook.
    minCache.set('location', { ...minCache.get('location'), ...owner })
  })
  await openTab(page, 'Cart')
  await expect(page.getByText(line.chineseName)).toBeVisible()

  await openPage(page, 'UserSetting')
  // The server refuses the logout as if the login had already expired. The data must be deleted
  // all the same.
  await sandbox.planResponse({
    path: '/membra-web/frontapi/login/logout/update',
    reply: { code: '1', statusCode: 401 },
  })
  await page.getByRole('button', { name: '退出登录' }).tap()
  await expect(pageNamed(page, 'Mine')).toBeVisible()
  const shownAndStoredText = await page.evaluate(
    () => document.body.textContent + JSON.stringify([localStorage, sessionStorage]),
  )
  expect(shownAndStoredText).not.toMatch(/林小满|13800000000|天平路|90017/)

  await sandbox.logIn(page)
  await openTab(page, 'Cart')
  await expect(page.getByText('您的购物车还没有商品')).toBeVisible()
  // The first request carries the address of the first member. The second mustn't, or the next
  // member's cart would depend on it.
  const [first, next] = await sandbox.requests(cartList)
  expect(first.query).toHaveProperty('userAddressId')
  expect(next.query).not.toHaveProperty('userAddressId')
})

test('a half-filled form is restored after an expired login, but only for the same member', async ({
  page,
  sandbox,
}) => {
  const name = pageNamed(page, 'MyAddressSet').getByLabel('收货人')
  for (const [mobile, finds] of [
    ['13800000000', true],
    ['13900000000', false],
  ] as const) {
    // Leaves the app, so that the second case doesn't start with pages or text from the first.
    await page.goto('about:blank')
    await sandbox.logIn(page, { mobile: '13800000000' })
    await page.goto('/#/my-address/set')
    await name.fill('王小明')
    await expireAndRenewLogin(page, mobile)
    // For another member the form is closed altogether, not just emptied.
    expect(await namesOfOpenPages(page)).toEqual(finds ? ['Index', 'MyAddressSet'] : ['Index'])
    if (finds) await expect(name).toHaveValue('王小明')
  }
})

test('the chosen tab of the order list is restored after an expired login', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-order/list')
  const tab = pageNamed(page, 'MyOrderList').getByRole('tab', { name: '待收货' })
  await tab.tap()
  await expireAndRenewLogin(page, '13800000000')
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'MyOrderList'])
  await expect(tab).toHaveAttribute('aria-selected', 'true')
})

test('leaving the login page after an expired login asks about unsaved text, and closes all pages that need a login', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  for (const name of ['MyAddress', 'MyAddressSet'] as const) await openPage(page, name)
  await pageNamed(page, 'MyAddressSet').getByLabel('收货人').fill('王小明')
  await expireLogin(page)
  await pageNamed(page, 'UserLogin').getByRole('checkbox').waitFor()
  // The first answer must keep the login page open, or the second round would find no 返回 to tap.
  for (const button of ['再想想', '退出']) {
    await pageNamed(page, 'UserLogin').getByLabel('返回').tap()
    await page.getByRole('button', { name: button }).tap()
  }
  await expect(pageNamed(page, 'AboutUs')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'AboutUs'])
})
