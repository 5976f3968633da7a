/*
 * Drives the sheet in which a shopper picks a variant and a quantity, from the bottom bar of a
 * product page to the cart, the checkout or the arrival notice. `openSheet` or `tapBottomButton`
 * brings the sheet up, `chooseValue` picks options, and the outcome is read from toasts, open
 * pages, the requests recorded by the sandbox or the parameters left for the checkout. Order
 * matters: recorders, held requests, routes and planned replies must be set up before the step
 * whose effect they are to catch.
 */
import type { Locator, Page, Route } from '@playwright/test'
import { products } from '../../sandbox/world/goods/goods'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import {
  expect,
  holdRequests,
  logInByPassword,
  newMobileNumber,
  recordToasts,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  test,
  type Sandbox,
} from '../shopper'

/**
 * Serves both as the key under which the sandbox lists requests and, behind `**`, as a URL pattern
 * for Playwright, so it has no host.
 */
const adding = '/frontier-trade-web/frontapi/cart/add/update'

/**
 * A string name also matches longer button names, hence `first()`: without it, several matches
 * would make the tap fail. The search stays inside the page's bar because the sheet has buttons of
 * the same names.
 */
const tapBottomButton = (page: Page, button: string) =>
  pageNamed(page, 'ProductDetail').locator('.goods-action').getByRole('button', { name: button }).first().tap()

/**
 * Only the part after `#` differs between products. Once the app is loaded, this changes the hash
 * without loading the document again, so a test that needs a fresh start goes to `about:blank`
 * first.
 */
const openProduct = (page: Page, mpId: number) => page.goto(`/#/product/detail?mpId=${mpId}`)
/**
 * A locator is resolved anew at each use. The same constant therefore works before the sheet
 * opens, while it is hidden and after it has been reopened.
 */
const sheetOf = (page: Page) => page.getByRole('dialog', { name: '选择商品规格' })

/** Opens a product's page and taps a button of its bottom bar. Returns the sheet in which the variant is chosen. */
async function openSheet(page: Page, mpId: number, button = '加入购物车'): Promise<Locator> {
  await openProduct(page, mpId)
  await tapBottomButton(page, button)
  return sheetOf(page)
}
/**
 * A string matches any part of the accessible name. Sizes are therefore passed as `/^L/`, which
 * matches a name that begins with L but not XL.
 */
const valueButton = (sheet: Locator, group: string, name: string | RegExp) =>
  sheet.getByRole('group', { name: group }).getByRole('checkbox', { name })
/** Chooses an option, unless the page has already chosen it. Another tap would cancel the choice. */
async function chooseValue(sheet: Locator, group: string, name: string | RegExp) {
  const wanted = valueButton(sheet, group, name)
  // `getAttribute` waits for the option to exist and then reads its state once. Only the literal
  // 'false' leads to a tap; 'true' or a missing attribute leaves the option alone.
  if ((await wanted.getAttribute('aria-checked')) === 'false') await wanted.tap()
}
/**
 * Runs inside the browser and returns a serialized copy of what the product page has left for the
 * checkout.
 */
const readCheckoutParams = (page: Page) => page.evaluate(() => window.$utils.minCache.get('OrderConfirmParams'))

test('a product goes into the cart only when all its options are chosen', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, exampleProductIds.threeOptions)
  const toasts = await recordToasts(page)
  const add = sheet.getByRole('button', { name: '加入购物车' })
  await chooseValue(sheet, '颜色', '白色')
  await chooseValue(sheet, '尺码', /^L/)
  await chooseValue(sheet, '版型', '常规')
  // Taps directly, since `chooseValue` would skip an option that is already chosen. This second
  // tap cancels it, so one of the three groups is open again.
  await valueButton(sheet, '版型', '常规').tap()
  await add.tap()
  expect(await toasts()).toContain('请选择版型~')

  await valueButton(sheet, '版型', '常规').tap()
  // The summary has its own order: 版型 stands before 尺码, although the size was tapped first.
  await expect(sheet).toContainText('已选：白色 常规 L')
  await sheet.getByRole('button', { name: '增加' }).tap()
  const respond = await holdRequests(page, adding)
  // The wait is created before the tap and awaited after it. If it began after the tap, the
  // request could already have passed, and the wait would never end.
  const request = page.waitForRequest(`**${adding}`)
  await add.tap()
  await request
  await expect(add).toHaveAttribute('aria-busy')
  // `force` skips Playwright's checks for whether the button can receive the tap, so the tap is
  // tried even while the sheet is busy.
  await sheet.getByRole('button', { name: '增加' }).tap({ force: true })
  respond()
  await expect(sheet).toBeHidden()
  expect(await toasts()).toContain('添加成功~')
  // Takes the earliest recorded request. Had the attempt without 版型 sent one, it would come first
  // here with a quantity of 1 and fail the next check, which expects the 2 reached by one tap on
  // 增加.
  const [{ body }] = (await sandbox.requests(adding)) as { body: any }[]
  expect(body).toMatchObject({ businessType: 1, detail: { num: 2 } })
  // The cart needs the id of the chosen variant, not that of the product that groups the variants.
  expect(body.detail.storeMpId).not.toBe(exampleProductIds.threeOptions)
})

test('the sheet can be closed while the cart hangs, and then offers the product anew', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, exampleProductIds.threeOptions)
  const add = sheet.getByRole('button', { name: '加入购物车' })
  for (const [group, name] of [
    ['颜色', '白色'],
    ['尺码', /^L/],
    ['版型', '常规'],
  ] as const)
    await chooseValue(sheet, group, name)
  const respond = await holdRequests(page, adding, 1)
  const request = page.waitForRequest(`**${adding}`)
  await add.tap()
  await request
  // The response is still held back here, so closing must not depend on it.
  await sheet.getByRole('button', { name: '关闭' }).tap()
  await expect(sheet).toBeHidden()
  await tapBottomButton(page, '加入购物车')
  // Raises the quantity of the reopened sheet from 1 to 2. That value serves as a marker: if the
  // late response of the first attempt closed or reset the sheet, the 2 would be lost.
  await sheet.getByRole('button', { name: '增加' }).tap()
  // Recording starts before `respond()`, so the toast of the late response can't be missed.
  const toasts = await recordToasts(page)
  respond()
  await expect.poll(toasts).toContain('添加成功~')
  await expect(sheet.getByLabel('数量')).toHaveValue('2')
  // The busy state belongs to the earlier attempt and must not stick to the reopened sheet.
  await expect(add).not.toHaveAttribute('aria-busy')
})

test('on a phone held sideways, the sheet shows each row of options completely', async ({ page }) => {
  // With a height of only 390 pixels, the options have to scroll while the button below them stays
  // in view.
  await page.setViewportSize({ width: 844, height: 390 })
  const sheet = await openSheet(page, exampleProductIds.threeOptions)
  const sizes = sheet.getByRole('group', { name: '尺码' })
  await sizes.scrollIntoViewIfNeeded()
  // A ratio of 1 demands that the whole group is visible; by default, any visible part would be
  // enough.
  await expect(sizes).toBeInViewport({ ratio: 1 })
  await chooseValue(sheet, '尺码', /^L/)
  await expect(sheet.getByRole('button', { name: '加入购物车' })).toBeInViewport({ ratio: 1 })
})

async function enterCode(page: Page, sandbox: Sandbox, mobile: string) {
  const code = page.getByLabel('6位验证码')
  // The argument of `fill` is evaluated before `fill` waits for the field. Without this explicit
  // wait, the sandbox could be asked for the code before the app has got as far as the code entry.
  await code.waitFor()
  await code.fill(await sandbox.codeFor(mobile))
}

/**
 * Each entry starts on the login page, to which the guest's tap on the cart button has led, and
 * ends with a completed login. The key becomes part of a test title, so it has to read well after
 * "a login by".
 */
const loginMethods: Record<string, (page: Page, sandbox: Sandbox, mobile: string) => Promise<unknown>> = {
  async 'a password'(page, sandbox) {
    // The sheet must open without waiting for this response.
    await sandbox.planResponse({ path: '/crm-web/frontapi/member/info/get', delay: 60_000 })
    // Uses a fixed account, so the fresh number handed to every entry is ignored here.
    await logInByPassword(page, '13800000000')
  },

  async 'a code'(page, sandbox, mobile) {
    await page.getByRole('button', { name: '验证码登录' }).tap()
    await page.getByPlaceholder('请输入您的手机号').fill(mobile)
    await page.getByRole('checkbox').tap()
    await page.getByRole('button', { name: '获取验证码' }).tap()
    await enterCode(page, sandbox, mobile)
  },

  async 'a registration'(page, sandbox, mobile) {
    await page.getByRole('button', { name: '新用户注册' }).tap()
    // Pages lie in a stack, with the login page still beneath. The fields are looked up within the
    // registration page so that those of the page below can't match.
    const registration = pageNamed(page, 'UserOtherRegistration')
    await registration.getByPlaceholder('请输入您的手机号').fill(mobile)
    await registration.getByRole('checkbox').tap()
    await registration.getByRole('button', { name: '立即注册' }).tap()
    await enterCode(page, sandbox, mobile)
  },

  async 'a new password'(page, sandbox, mobile) {
    await page.request.post('/sandbox/control/session', { data: { mobile } })
    // The check of the puzzle is answered with success in advance, so it doesn't matter where the
    // slider ends up: a single arrow key and Enter are enough.
    await sandbox.planResponse({
      path: '/membra-web/frontapi/captchas/puzzle/check',
      reply: { code: '0', data: { captchaVerification: 'passed' } },
    })
    await page.getByRole('button', { name: '忘记密码' }).tap()
    await pageNamed(page, 'UserPasswordForget').getByPlaceholder('请输入手机号').fill(mobile)
    await page.getByText('向右拖动滑块').waitFor()
    await page.getByRole('slider').press('ArrowRight')
    await page.getByRole('slider').press('Enter')
    await page.getByText('手机短信认证').tap()
    await page.getByText('获取验证码').tap()
    // This field has another label than the one `enterCode` looks for, so the code is filled in
    // directly.
    await page.getByPlaceholder('请输入短信验证码').fill(await sandbox.codeFor(mobile))
    await page.getByRole('button', { name: '确定' }).tap()
    await page.getByPlaceholder('请输入新的登录密码').fill('Lumeno1234')
    await page.getByPlaceholder('确认新的登录密码').fill('Lumeno1234')
    await page.getByRole('button', { name: '确认' }).tap()
    await page.getByRole('button', { name: '返回登录' }).tap()
    // The login form has to come back with the number already filled in. The login that follows
    // then proves that the new password is in force.
    await expect(page.getByPlaceholder('请输入手机号')).toHaveValue(mobile)
    await logInByPassword(page, mobile, 'Lumeno1234')
  },
}

// Creates one test per entry. Keys of an object are unique, and so are the titles, which
// Playwright requires within a file.
for (const [way, logIn] of Object.entries(loginMethods))
  test(`goods that a guest adds to the cart are in it after a login by ${way}`, async ({ page, sandbox }) => {
    const sheet = await openSheet(page, exampleProductIds.threeOptions)
    const add = sheet.getByRole('button', { name: '加入购物车' })
    await chooseValue(sheet, '颜色', '白色')
    await chooseValue(sheet, '尺码', /^L/)
    await chooseValue(sheet, '版型', '常规')
    const toasts = await recordToasts(page)
    // No login has taken place, so this tap leads to the login page. The goods and options chosen
    // must survive until the login is done.
    await add.tap()

    await logIn(page, sandbox, newMobileNumber())
    // The login pages must all be gone from the stack, whichever way was taken, with the product
    // page on top again.
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail'])
    await expect(sheet).toBeHidden()
    // The addition is carried out once after the login, without another tap by the shopper and
    // without a duplicate.
    expect(await sandbox.requests(adding)).toHaveLength(1)
    expect(await toasts()).toContain('添加成功~')
  })

test('extras raise the price of a dish, and no more of them can be chosen than allowed', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, exampleProductIds.dish)
  const toasts = await recordToasts(page)
  await expect(sheet).toContainText('¥26.80')
  await valueButton(sheet, '加份菜', '溏心蛋').tap()
  await valueButton(sheet, '加份菜', '卤鸡腿').tap()
  // Two extras are already chosen, so this third one is refused with a toast.
  await valueButton(sheet, '加份菜', '烫青菜').tap()
  expect(await toasts()).toContain('最多可以选2件哦～')
  // The two accepted extras add 12.00 to 26.80. The refused one must not count, or the price would
  // be higher.
  await expect(sheet).toContainText('¥38.80')
  await sheet.getByRole('button', { name: '立即购买' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirm')
  expect((await readCheckoutParams(page))?.mpList?.[0].ingredientList).toHaveLength(2)
})

test('a sold-out variant offers a notification for when it is back', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, exampleProductIds.threeOptions)
  await chooseValue(sheet, '颜色', '黑色')
  await expect(valueButton(sheet, '尺码', /^M/)).toContainText('缺货')
  // A sold-out option can still be chosen; otherwise, the shopper couldn't say which variant the
  // notification is for.
  await chooseValue(sheet, '尺码', /^M/)
  await chooseValue(sheet, '版型', /^常规/)
  await sheet.getByRole('button', { name: '到货通知' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('ProductArrivalNotice')
})

test('buying hands the variant, its quantity and its promotion over to the checkout', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, exampleProductIds.deposit, '立即付定金')
  await chooseValue(sheet, '规格', /公4两/)
  await sheet.getByRole('button', { name: /立即付定金/ }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail', 'OrderConfirm'])
  // In this product, the variant's id is the product's id plus 1, so the comparison shows that the
  // variant is handed over. `expect.anything()` accepts any promotion id except null and
  // undefined.
  expect(await readCheckoutParams(page)).toEqual({
    businessType: 13,
    mpList: [{ storeMpId: exampleProductIds.deposit + 1, num: 1, mainHermesId: expect.anything() }],
  })
  await page.goBack()
  // The sheet must not still cover the product page when the shopper returns from the checkout.
  await expect(sheet).toBeHidden()
})

test('a sheet that failed to load opens at the next tap', async ({ page }) => {
  await openProduct(page, exampleProductIds.threeOptions)
  const toasts = await recordToasts(page)
  // Only the request of the sheet fails. The page's own request for the variants, which doesn't ask for their stock,
  // succeeds.
  await page.route(/mp\/polymerization\?.*stockType/, (route) => route.abort(), { times: 1 })
  await tapBottomButton(page, '加入购物车')
  await expect.poll(toasts).toContain('网络不给力')
  const sheet = sheetOf(page)
  // This also passes if the sheet was never rendered, which is just as good here.
  await expect(sheet).toBeHidden()
  // The route above was limited to one request, so this tap gets a real response. It fails if the
  // page remembers the failed attempt instead of loading again.
  await tapBottomButton(page, '加入购物车')
  await expect(valueButton(sheet, '颜色', '白色')).toBeVisible()
})

test('after a lost response and a look into the cart, a product can be added again', async ({
  page,
  context,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, exampleProductIds.plain)
  const add = sheet.getByRole('button', { name: '加入购物车' })
  const toasts = await recordToasts(page)
  const addAndLoseNetwork = async (route: Route) => {
    // Passes the request on to the server, which adds the product. Only the response is withheld
    // from the app.
    await route.fetch()
    // Goes offline before the failure is reported, so that anything the app sends in reaction to
    // it fails as well.
    await context.setOffline(true)
    await route.abort()
  }
  // Applies to the first addition only; the second one reaches the server normally.
  await page.route(`**${adding}`, addAndLoseNetwork, { times: 1 })
  await add.tap()
  await expect.poll(toasts).toContain('网络不给力')
  await context.setOffline(false)

  await sheet.getByRole('button', { name: '关闭' }).tap()
  // `exact` is needed because 加入购物车 also contains 购物车.
  await pageNamed(page, 'ProductDetail').getByRole('button', { name: '购物车', exact: true }).tap()
  // The line proves that the first addition took effect although the app saw it fail.
  await expect(pageNamed(page, 'ExampleBackCart').locator('.cart-line')).toBeVisible()
  await page.goBack()
  await tapBottomButton(page, '加入购物车')
  await add.tap()
  await expect(sheet).toBeHidden()
  // One request is the lost one, the other comes from the tap after the return. A blocked button
  // or an automatic repetition would change the count.
  expect(await sandbox.requests(adding)).toHaveLength(2)
})

test('goods can be bought even if the service sends zeros and empty texts for missing prices and limits', async ({
  page,
  sandbox,
}) => {
  const none = { skuId: '', hermesId: 0, hermesPrice: 0, memberPrice: 0, hermesStockNum: '', limitRule: '' }
  const pointPriceVO = { point: 0, amount: 0, exchangeNum: 0, totalNum: 0 }
  // The route handler below reads this variable at each request, so assigning 0 later changes the
  // replies without another route.
  let stockNum = 5
  await page.route('**/mp/pricestock/list*', async (route) => {
    const { data, ...reply } = await (await route.fetch()).json()
    // The spread order decides: `none`, the point price and the stock come after `row` and
    // therefore replace its values.
    const rows = data.map((row: object) => ({ ...row, ...none, pointPriceVO, stockNum }))
    await route.fulfill({ json: { ...reply, data: rows } })
  })
  await sandbox.logIn(page)
  await openProduct(page, exampleProductIds.plain)
  const product = pageNamed(page, 'ProductDetail')
  await expect(product.locator('.info-box')).toContainText('¥')
  // A zero in the reply means that there is no such price. It must not displace the regular price.
  await expect(product.locator('.info-box')).not.toContainText('¥0.00')
  // Without `exact`, this would also match 已收藏, the name that the button has after the tap.
  await product.getByRole('button', { name: '收藏', exact: true }).tap()
  await expect(product.getByRole('button', { name: '已收藏' })).toBeVisible()
  const sentFavorites = async () =>
    (await sandbox.requests('/crm-web/frontapi/member/favorite/product/add')).map(({ body }) => body)
  // Polls because the button may change before the request is recorded, and compares as strings
  // because the id may be sent as a number or as text.
  await expect
    .poll(async () => (await sentFavorites()).map(({ entityId }) => String(entityId)))
    .toEqual([String(exampleProductIds.plain)])

  await tapBottomButton(page, '立即购买')
  const sheet = sheetOf(page)
  await expect(sheet).toContainText('库存5件')
  await expect(sheet).not.toContainText(/限购|¥0.00/)
  await sheet.getByRole('button', { name: '立即购买' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirm')

  // From here on, the replies say that nothing is left. The visit to `about:blank` makes the app
  // load anew, so it can't go on with the stock of 5 it has already received.
  stockNum = 0
  await page.goto('about:blank')
  await openProduct(page, exampleProductIds.plain)
  await tapBottomButton(page, '到货通知')
  await expect.poll(() => topPageQuery(page)).toEqual({ mpId: String(exampleProductIds.plain) })
})

test('if goods turn out to be sold out, sheet and page offer a notification instead of the cart', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, exampleProductIds.plain)
  const add = sheet.getByRole('button', { name: '加入购物车' })
  // Makes sure that the sheet has loaded with goods in stock before the route below sets the stock
  // to 0.
  await expect(add).toBeEnabled()
  await page.route('**/mp/pricestock/list*', async (route) => {
    const { data, ...reply } = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, data: data.map((row: object) => ({ ...row, stockNum: 0 })) } })
  })
  await sandbox.planResponse({ path: adding, reply: { code: '1', message: '库存不足' } })
  const toasts = await recordToasts(page)
  await add.tap()
  await expect(sheet.getByRole('button', { name: '到货通知' })).toBeVisible()
  // Checks that the cart button is gone, not merely disabled, since the notification takes its
  // place.
  await expect(add).toHaveCount(0)
  expect(await toasts()).toContain('库存不足')
  await expect(pageNamed(page, 'ProductDetail').locator('.goods-action').first()).toContainText('到货通知')
})

test('a typed quantity above the limit is lowered first, and added to the cart only by the next tap', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, exampleProductIds.seckill())
  const toasts = await recordToasts(page)
  const limit = (await sheet.getByText(/^个人限购/).textContent())!
  // Keeps only the digits: a text such as 个人限购3件 would give '3'. It stays a string, which is why
  // `sentQuantities` converts its numbers too.
  const most = limit.replace(/\D/g, '')
  const field = sheet.getByRole('textbox', { name: '数量' })
  const add = sheet.getByRole('button', { name: '加入购物车' })
  const sentQuantities = async () => (await sandbox.requests(adding)).map(({ body }: any) => String(body.detail.num))

  // The first round leaves the field by a real tap, which moves the focus. The second only
  // dispatches the events, so the field keeps the focus and the button itself has to see to the
  // correction.
  for (const iPhone of [false, true]) {
    await field.fill('30')
    if (!iPhone) await add.tap()
    // On an iPhone, a tap on a button leaves the focus in the field.
    else for (const event of ['mousedown', 'click']) await add.dispatchEvent(event)
    await expect(field).toHaveValue(most)
    expect(await toasts()).toContain(limit)
  }
  // A request that must not happen can't be awaited. The pause gives a delayed addition time to
  // show up before the list is checked.
  await page.waitForTimeout(700)
  expect(await sentQuantities()).toEqual([])
  await add.tap()
  await expect(sheet).toBeHidden()
  // Exactly one addition, with the lowered quantity and not the 30 that was typed.
  expect(await sentQuantities()).toEqual([most])
})

test('the quantity is lowered to the stock of the newly chosen size, and a toast says so', async ({ page }) => {
  const stocks: Record<string, number> = { 29: 701, 30: 262, 31: 900, 32: 122 }
  const { skus } = products.find(({ id }) => id === exampleProductIds.twoOptions)!
  await page.route('**/social-web/frontapi/searchresult/mp/polymerization*', async (route) => {
    const { data, ...reply } = await (await route.fetch()).json()
    for (const row of data) {
      // `values[1]` is the size, the second of the two options. Ids are compared as strings, and a
      // row that belongs to no variant keeps its own stock.
      const size = skus.find(({ id }) => String(id) === String(row.mpId))?.values[1]
      if (size) row.stockNum = stocks[size]
    }
    await route.fulfill({ json: { ...reply, data } })
  })
  const sheet = await openSheet(page, exampleProductIds.twoOptions)
  const field = sheet.getByRole('textbox', { name: '数量' })
  const toast = page.locator('.kit-toast')
  await chooseValue(sheet, '颜色', '黑色')
  await chooseValue(sheet, '尺码', '29')
  await expect(sheet).toContainText('库存701件')

  // Each row is typed while the previous size is still chosen. 800 at size 29 ends at the 262 of
  // size 30, and 150 at the 122 of size 32. In the last row, 31 has 900 in stock, but leaving the
  // field has already lowered 800 to the 122 of size 32, and the larger stock doesn't bring it
  // back.
  for (const [typed, size, left] of [
    ['800', '30', '262'],
    ['150', '32', '122'],
    ['800', '31', '122'],
  ]) {
    await field.fill(typed)
    await valueButton(sheet, '尺码', size).tap()
    await expect(field).toHaveValue(left)
    await expect(toast).toHaveText(`最多只能购买${left}件呦！`)
  }
})
