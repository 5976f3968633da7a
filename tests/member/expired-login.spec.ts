/*
 * Ends a member's login at awkward moments and checks what the shop gives back after the next one:
 * open pages, typed text, choices at the checkout, and no second order. A story logs in through
 * the sandbox, opens pages, lets the login end, then logs in by password, by code or through
 * WeChat. Who comes back decides the outcome: the same member finds their pages again, while
 * another member must see nothing of theirs. The functions in ways let one story run with and
 * without a reload. Orders are counted on the server, because the screen alone can't show that one
 * was placed twice.
 */
import type { Page } from '@playwright/test'
import { codeScene } from '@/api/codes/member'
import type { OrderRecord } from '@/api/my-order'
import type { PageName } from '@/kit/pages'
import { canPayNow } from '@/shop/order/can-pay-now'
import { productByName } from '../../sandbox/world/goods/goods'
import { openCheckoutOf } from '../cart/buying'
import {
  getFromServer,
  failedResponse,
  expireLogin,
  expect,
  holdRequests,
  logInByCode,
  logInByPassword,
  newMobileNumber,
  openHome,
  openPage,
  pageNamed,
  namesOfOpenPages,
  postToServer,
  test,
  topPageName,
} from '../shopper'

/**
 * Stories that place an order take a new number instead of these two, because their last check
 * expects exactly one order in the list.
 */
const [member, another] = ['13800000000', '13900000000']
/**
 * The ids keep the order of the names, and each belongs to the first variant of its product: pan
 * gets the one of 麦饭石不粘平底锅, shirt the one of 直筒牛仔裤.
 */
const [pan, shirt] = ['麦饭石不粘平底锅', '直筒牛仔裤'].map((name) => productByName(name).skus[0].id)
const newcomersCoupon = 3500001
const loginPage = (page: Page) => pageNamed(page, 'UserLogin')

/** Makes the login invalid, as if the server had ended it. The app notices this at the next response. */
const invalidateLogin = (page: Page) => page.evaluate(() => window.$utils.minCache.set('ut', `ended ${Date.now()}`))

/** Different ways in which a member comes to the login page after their login has expired. */
const ways = {
  // The step that ends the login is a parameter, so that a story can bring its own. That step must
  // also make the app notice the end, because nothing else is done here before the wait for the
  // login page.
  async 'without a reload'(page: Page, end = expireLogin) {
    await end(page)
    await loginPage(page).waitFor()
  },
  // Reloads once the login page is open. What the app held in memory is gone by then, so the pages
  // beneath can return only from what the browser has kept.
  async 'with a reload on the login page'(page: Page, end = expireLogin) {
    await ways['without a reload'](page, end)
    await page.reload()
    await loginPage(page).waitFor()
  },
  // Takes no ending step. A function that a caller passes is ignored, so in this variant the
  // checkout story doesn't tap the submit button before the new login. The app starts up with the
  // spoiled token and has to find out for itself that the login has ended.
  async 'with a reload before the app has noticed'(page: Page) {
    await invalidateLogin(page)
    await page.reload()
    await loginPage(page).waitFor()
  },
}

/**
 * Needs a login page that is open or about to open. It returns after that page has left the
 * document, so the checks that follow don't run while the login is still under way.
 */
async function logInAgain(page: Page, mobile: string) {
  await logInByPassword(page, mobile)
  await loginPage(page).waitFor({ state: 'detached' })
}

/**
 * Waits for each page before opening the next, so the pages lie on one another in the given order,
 * the last one on top.
 */
async function openPages(page: Page, ...pages: [PageName, object?][]) {
  for (const [name, params] of pages) {
    await openPage(page, name, params)
    await expect(pageNamed(page, name)).toBeVisible()
  }
}

for (const [way, comeToLogin] of Object.entries(ways)) {
  test(`a login expires, ${way}: the same member finds all open pages again`, async ({ page, sandbox }) => {
    await sandbox.logIn(page, { mobile: member })
    await openHome(page)
    await openPages(page, ['Store', { storeId: 1005 }], ['ProductDetail', { mpId: shirt }], ['MyCoupon'])
    await comeToLogin(page)
    await logInAgain(page, member)
    // Polled because the login page may be gone before the pages beneath it are back.
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'Store', 'ProductDetail', 'MyCoupon'])
    // The names alone don't prove that a page beneath has content, so this goes back from MyCoupon
    // to the product and looks for its name.
    await page.goBack()
    await expect(pageNamed(page, 'ProductDetail')).toContainText('直筒牛仔裤')
  })

  test(`a login expires, ${way}: another member begins on the home page`, async ({ page, sandbox }) => {
    await sandbox.logIn(page, { mobile: member })
    await openHome(page)
    // The code comes from the first member's own orders, so the second member has no such order.
    // At least one order must exist, or the destructuring throws.
    const [{ orderCode }] = await getFromServer(page, '/oms-api/frontapi/myorder/query/list')
    await openPages(page, ['MyOrderList'], ['MyOrderDetail', { orderCode }])
    await comeToLogin(page)
    await logInAgain(page, another)
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])
    expect(page.url()).not.toContain(orderCode)
    await expect(page.getByText('订单不存在')).toBeHidden()
  })

  test(`a login expires at the checkout, ${way}: goods and coupon stay chosen, and one order is placed`, async ({
    page,
    sandbox,
  }) => {
    // A new member starts without orders, so the single order at the end can only come from this
    // story.
    const mobile = newMobileNumber()
    await sandbox.logIn(page, { mobile, hasAddresses: true })
    await openHome(page)
    await postToServer(page, '/hermes-web/frontapi/common/user/coupon/receive', { id: newcomersCoupon })
    await openPages(page, ['ProductDetail', { mpId: pan }])
    await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
    const checkout = pageNamed(page, 'OrderConfirm')
    const submit = checkout.getByRole('button', { name: '提交订单' })
    const sum = checkout.locator('[aria-live]')
    await expect(sum).toContainText('¥114.00')
    await checkout.getByText('优惠券', { exact: true }).tap()
    await page.getByRole('checkbox', { name: '新人见面礼' }).tap()
    await page.getByRole('button', { name: '确定' }).tap()
    // The sum rises by ¥15, from 114.00 to 129.00, so the tap takes the coupon off instead of
    // adding it. This choice differs from the one the checkout opens with: a checkout that merely
    // started afresh would show 114.00 again and fail the later check.
    await expect(sum).toContainText('¥129.00')

    // The login ends just before the order is submitted, so it is the submission that meets the
    // spoiled token in the two variants that call this function.
    await comeToLogin(page, async () => {
      await invalidateLogin(page)
      await submit.tap()
    })
    await logInByCode(page, sandbox, mobile)
    await expect(checkout).toContainText('麦饭石不粘平底锅')
    await expect(sum).toContainText('¥129.00')
    expect(await namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail', 'OrderConfirm'])
    await submit.tap()
    await expect.poll(() => topPageName(page)).toBe('OrderConfirmCashier')
    // Counts on the server: the submission that met the ended login and the one after the new
    // login must leave one order between them.
    expect(await getFromServer(page, '/oms-api/frontapi/myorder/query/list')).toHaveLength(1)
  })
}

test('a checkout that was opened with an expired login shows its goods after the new login', async ({
  page,
  sandbox,
}) => {
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile, hasAddresses: true })
  await openHome(page)
  await openPages(page, ['ProductDetail', { mpId: pan }])
  await expect(pageNamed(page, 'ProductDetail')).toContainText('预估到手价')
  await pageNamed(page, 'ProductDetail').getByRole('button', { name: '立即购买' }).tap()
  const buy = page.getByRole('dialog').getByRole('button', { name: '立即购买' })
  await buy.waitFor()
  // Some services refuse these requests to guests. The app would then notice the expired login before the checkout
  // opens, so the story itself sends the responses.
  await page.route(/cart\/count|favorite/, (route) => route.fulfill({ json: { code: '0', data: 0 } }))
  // The token is spoiled only now, with the buy button on the screen and the routes in place.
  // Earlier, a request of the product page could have brought up the login page before the
  // checkout.
  await invalidateLogin(page)
  await buy.tap()
  await logInByCode(page, sandbox, mobile)
  await expect(pageNamed(page, 'OrderConfirm').locator('[aria-live]')).toContainText('¥114.00')
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail', 'OrderConfirm'])
})

// The flag goes unchanged into the options of the request that reveals the expired login, so both
// kinds of request are tried.
for (const isAside of [false, true])
  test(`a checkout shows its goods after the new login if the old one expired before the page’s code had loaded, isAside: ${isAside}`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { mobile: member })
    await openHome(page)
    await invalidateLogin(page)
    // Holds back the script of the checkout page and returns the function that lets it through. It
    // must be in place before the checkout is opened.
    const letCodeCome = await holdRequests(page, /\/order-confirm-.*\.js/)
    await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
    // While the checkout still waits for its script, this request lets the app notice the expired
    // login. The empty catch keeps the refusal from failing the evaluation, and with it the test.
    await page.evaluate(
      (options) => window.$utils.minRequest.get('/crm-web/frontapi/member/info/get', {}, options).catch(() => {}),
      { isAside },
    )
    letCodeCome()
    await logInAgain(page, member)
    await expect(pageNamed(page, 'OrderConfirm')).toContainText('麦饭石不粘平底锅')
  })

test('a login by WeChat restores the half-filled form, even if the member’s data fail to load at first', async ({
  page,
  sandbox,
}) => {
  const logInByWechat = async () => {
    await page.getByRole('checkbox').tap()
    await page.getByRole('button', { name: '微信登录' }).tap()
    await page.getByRole('button', { name: '允许' }).tap()
  }
  await page.goto('/#/my-address/set')
  await logInByWechat()
  await page.getByRole('button', { name: '本机号码一键绑定' }).tap()
  const name = pageNamed(page, 'MyAddressSet').getByLabel('收货人')
  await name.fill('王小明')
  await expireLogin(page)
  // Planned before the second login, so that the first attempt to load the member's data after it
  // gets the failed response.
  await sandbox.planResponse({ path: '/crm-web/frontapi/member/info/get', reply: failedResponse })
  await logInByWechat()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'MyAddressSet'])
  await expect(name).toHaveValue('王小明')
})

test('a half-written post is restored after an expired login and a reload, but only for the same member', async ({
  page,
  sandbox,
}) => {
  const text = pageNamed(page, 'MyPostEdit').locator('textarea')
  // The first pass logs in again as the same member and expects the text, the second as another
  // member and expects an empty field.
  for (const [mobile, found] of [
    [member, '帐篷十分钟就搭好了'],
    [another, ''],
  ]) {
    // Leaves the app, so that the second pass doesn't begin among the pages of the first.
    await page.goto('about:blank')
    await sandbox.logIn(page, { mobile: member })
    await openHome(page)
    await openPages(page, ['MyPostEdit'])
    await text.fill('帐篷十分钟就搭好了')
    await ways['with a reload on the login page'](page)
    await logInAgain(page, mobile)
    // Another member begins on the home page, so the form isn't open for them and has to be opened
    // by hand.
    if (mobile === another) await openPages(page, ['MyPostEdit'])
    await expect(text).toHaveValue(found)
  }
})

test('an order isn’t placed twice if its response gets lost and the login expires', async ({ page, sandbox }) => {
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile, hasAddresses: true })
  await openHome(page)
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  const submit = pageNamed(page, 'OrderConfirm').getByRole('button', { name: '提交订单' })
  const submission = '/frontier-trade-web/frontapi/checkout/submitorder/post'
  // The request reaches the server and the order is placed, then the token is spoiled, and the
  // page sees a broken connection. The route works once, so a second submission would go through
  // and show up as a second order in the count.
  await page.route(
    `**${submission}`,
    async (route) => {
      await route.fetch()
      await invalidateLogin(page)
      await route.abort()
    },
    { times: 1 },
  )
  await submit.tap()
  await loginPage(page).waitFor()
  // Takes away what the app remembers in memory of the lost submission, so a warning about it has
  // to rest on stored data.
  await page.reload()
  await logInByCode(page, sandbox, mobile)

  // The app opens the order, or asks whether the shopper wants to see it. It may ask only when the same goods are
  // bought again.
  const order = page
    .getByRole('button', { name: '查看订单' })
    .or(pageNamed(page, 'OrderConfirmCashier'))
    .or(pageNamed(page, 'MyOrderDetail'))
    .first()
  // Turns the wait into a yes or no: a timeout after three seconds isn't a failure here, but leads
  // to buying the same goods again.
  const isShown = await order.waitFor({ timeout: 3000 }).then(
    () => true,
    () => false,
  )
  if (!isShown) await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  await expect(order).toBeVisible()
  expect(await getFromServer(page, '/oms-api/frontapi/myorder/query/list')).toHaveLength(1)
})

test('a signature that is saved as the login expires isn’t lost', async ({ page, sandbox }) => {
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile })
  await openHome(page)
  await openPages(page, ['MyAccountSet'])
  const row = page.getByRole('button', { name: '个性签名' })
  const field = pageNamed(page, 'MyAccountSignatureSet').locator('textarea')
  const signature = '好好吃饭，慢慢生活'
  await row.tap()
  await field.fill(signature)
  await invalidateLogin(page)
  await page.getByRole('button', { name: '保存' }).tap()
  await logInByCode(page, sandbox, mobile)
  // The signature may be back in its field or already saved and shown in the row, so either place
  // counts. A row that can't be read within a second gives an empty text, and the poll tries
  // again.
  const readFieldOrRow = async () =>
    (await field.isVisible()) ? field.inputValue() : row.innerText({ timeout: 1000 }).catch(() => '')
  await expect.poll(readFieldOrRow).toContain(signature)
})

test('another member who logs in after an expired login doesn’t see the first member’s nickname', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: member })
  await openHome(page)
  await openPages(page, ['MyAccountSet'])
  await page.getByRole('button', { name: '昵称' }).tap()
  await expect(page.getByPlaceholder('请输入昵称')).toHaveValue('小满')
  await expireLogin(page)
  await logInAgain(page, another)
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])
  // A URL holds Chinese characters in percent-encoded form. Without decoding, the nickname would
  // never be found, and the check would pass even if it were there.
  expect(decodeURIComponent(page.url())).not.toContain('小满')
})

test('pages that were opened as a guest after an expired login stay open when another member logs in', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: member })
  await openHome(page)
  await openPages(page, ['MyOrderList'])
  await expireLogin(page)
  await loginPage(page).getByLabel('返回').tap()
  await loginPage(page).waitFor({ state: 'detached' })
  await openPages(page, ['ProductDetail', { mpId: shirt }])
  // A guest who marks a favourite is sent to the login page, which the next step needs.
  await pageNamed(page, 'ProductDetail').getByText('收藏', { exact: true }).first().tap()
  await logInAgain(page, another)
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail'])
})

test('the order list returns to its scroll position after an expired login', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: member })
  await openHome(page)
  await openPages(page, ['MyOrderList'])
  const orders = pageNamed(page, 'MyOrderList')
  // Takes the largest scroll position among the page and all elements in it, so the test needn't
  // know which one scrolls: positions of 0, 0 and 2600 give 2600.
  const readScrollPosition = () =>
    orders.evaluate((page) => Math.max(...[page, ...page.querySelectorAll('*')].map(({ scrollTop }) => scrollTop)))
  await orders.getByText('¥').first().waitFor()
  // The wheel acts on what lies under the pointer, so the pointer has to be over the list first.
  await page.mouse.move(200, 500)
  // Each attempt turns the wheel by another 500 pixels before reading. Five full turns reach 2500,
  // which isn't enough, so it takes at least six.
  await expect.poll(() => page.mouse.wheel(0, 500).then(readScrollPosition)).toBeGreaterThan(2500)
  const before = await readScrollPosition()
  await expireLogin(page)
  await logInAgain(page, member)
  // The position needn't match exactly: with 3000 before, anything from 2601 to 3399 passes, while
  // a list that starts again at the top fails.
  await expect.poll(async () => Math.abs((await readScrollPosition()) - before)).toBeLessThan(400)
})

test('the sheet with a product’s variants is open again after an expired login, with the chosen quantity', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: member })
  await openHome(page)
  await openPages(page, ['ProductDetail', { mpId: pan }])
  await pageNamed(page, 'ProductDetail').getByRole('button', { name: '加入购物车' }).tap()
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  await sheet.getByRole('button', { name: '增加' }).tap()
  await expect(sheet.locator('input')).toHaveValue('2')
  await expireLogin(page)
  await logInAgain(page, member)
  await expect(sheet.locator('input')).toHaveValue('2')
})

test('the page for changing the password is open again after an expired login', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: member })
  await openHome(page)
  await openPages(page, ['MySecurity'], ['UserAuthChoose', { scene: '1', name: 'UserPasswordSet' }])
  // Both ways run in one test, so the second starts from pages that have already been restored
  // once.
  for (const comeToLogin of [ways['without a reload'], ways['with a reload on the login page']]) {
    await comeToLogin(page)
    await logInAgain(page, member)
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'MySecurity', 'UserAuthChoose'])
  }
})

test('leaving the login page also closes the page beneath if guests can’t use it', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: member })
  await openHome(page)
  // Asks for up to 100 orders, since one that can still be paid must be among them.
  const orders: OrderRecord[] = await getFromServer(page, '/oms-api/frontapi/myorder/query/list', { limit: 100 })
  const { orderCode } = orders.find(canPayNow)!
  const changesNumber = { name: 'MyMobileSet', scene: codeScene.changeMobile }
  for (const [name, params] of [
    ['OrderConfirmCashier', { orderCode }],
    ['OrderConfirmPaySuccess', { orderCode }],
    ['ActivitySearchResult', { keyword: '露营' }],
    ['UserAuthChoose', changesNumber],
  ] as const) {
    // The pass before ended as a guest with only the home page open, so each page needs a new
    // login first.
    await sandbox.logIn(page, { mobile: member })
    await openPages(page, [name, params])
    await expireLogin(page)
    await loginPage(page).getByLabel('返回').tap()
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])
  }
})

/** Pages that need a login, although their names don't begin with "My". */
for (const [name, isReloaded] of [
  ['ProductCollection', false],
  ['StoreCollection', true],
  ['CouponHelpList', false],
] as const)
  test(`a step back as a guest ${isReloaded ? 'after a reload ' : ''}skips ${name}, which needs a login`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { mobile: member })
    await openHome(page)
    await openPages(page, [name], ['ProductDetail', { mpId: shirt }])
    if (isReloaded) {
      await invalidateLogin(page)
      await page.reload()
      await expect.poll(() => page.evaluate(() => window.$utils?.minCache.get('ut'))).toBeUndefined()
    } else {
      await expireLogin(page)
      await loginPage(page).getByLabel('返回').tap()
      // Waits until the login page is no longer on top, because the question below asks once and
      // doesn't wait.
      await expect.poll(() => topPageName(page)).not.toBe('UserLogin')
    }
    // The product page may have closed together with the login page, or may still be open.
    if ((await topPageName(page)) === 'ProductDetail') await page.goBack()
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])
  })
