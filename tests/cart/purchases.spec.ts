/*
 * Checks that the checkout places exactly the orders the shopper means to place, whatever gets
 * lost, delayed, reloaded or changed on the way. A test opens the checkout through the cart or
 * directly from a product, disturbs one step with a route handler or a planned reply, and submits.
 * It then compares what the shopper sees with what the server holds, read through `loadOrders` or
 * the list of received submissions. The disturbances must be in place before the step they
 * concern, and negative checks come after a wait for something visible.
 */
import type { Page } from '@playwright/test'
import type { OrderRecord } from '@/api/my-order'
import { productByName, nearbyProducts } from '../../sandbox/world/goods/goods'
import {
  getFromServer,
  failedResponse,
  holdRequests,
  expireLogin,
  expect,
  logInByCode,
  loseResponse,
  newMobileNumber,
  recordToasts,
  openApp,
  openPage,
  openTab,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  postToServer,
  test,
  topPageName,
  type Sandbox,
} from '../shopper'
import { openCheckoutOf } from './buying'

/**
 * Matches the submission of an order in route handlers and in waits for its response. The
 * sandbox's own helpers take the full path instead.
 */
const submission = /checkout\/submitorder/
const [pan, fruit] = ['麦饭石不粘平底锅', '徐闻凤梨'].map(productByName)
/**
 * Earlier pages can stay open beneath the top one, so locators are narrowed to the checkout to
 * avoid buttons with the same name elsewhere.
 */
const checkoutPage = (page: Page) => pageNamed(page, 'OrderConfirm')
const submitButton = (page: Page) => checkoutPage(page).getByRole('button', { name: '提交订单' })

/**
 * Puts one piece into the cart and goes to the checkout from there. `lines` is the number of lines
 * the cart then holds, so it has to be 2 if other goods are still in it.
 */
async function openCheckoutFromCart(page: Page, { name, skus }: typeof pan, lines = 1) {
  const data = { addAddress: { regionCode: 310115 }, detail: { storeMpId: skus[0].id, num: 1 } }
  await postToServer(page, '/frontier-trade-web/frontapi/cart/add/update', data)
  // The goods were added by a direct request, not through the app, so the cart is entered from
  // another tab before its line is expected.
  await openTab(page, 'Mine')
  await openTab(page, 'Cart')
  const cart = pageNamed(page, 'Cart')
  await expect(cart.locator('.cart-line').filter({ hasText: name })).toBeVisible()
  // The count is part of the button's name: with `lines` at 2 it must read `去结算(2)`, or the tap
  // finds nothing.
  await cart.getByRole('button', { name: `去结算(${lines})` }).tap()
}

async function openPanCheckout(page: Page, sandbox: Sandbox) {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, pan)
}

/**
 * Falls back to an empty list if the server returns nothing, so that callers can count and compare
 * without a check.
 */
const loadOrders = async (page: Page): Promise<OrderRecord[]> =>
  (await getFromServer(page, '/oms-api/frontapi/myorder/query/list')) || []

test('an order is never placed twice when requests or responses get lost', async ({ page, sandbox }) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  // One product ID for each order. The list starts with the newest order, which is why the fruit,
  // ordered last, comes first in the final check.
  const orderedProductIds = async () => (await loadOrders(page)).map(({ orders }) => orders[0].items[0].storeMpId)
  const [panId, fruitId] = [pan, fruit].map(({ skus }) => skus[0].id)

  await openCheckoutFromCart(page, pan)
  // With `times: 1` the next attempt gets through. The test doesn't tap again, so the app itself
  // must repeat the request.
  await page.route(submission, (route) => route.abort(), { times: 1 }) // the request never reaches the server
  await submitButton(page).tap()
  await expect.poll(() => topPageName(page)).toBe('OrderConfirmCashier')
  expect(await orderedProductIds()).toEqual([panId])
  // Waits until the cashier has loaded. If the shopper left earlier, the next checkout of the pan
  // would first ask about this order, as a later test shows.
  await expect(pageNamed(page, 'OrderConfirmCashier')).toContainText('¥')
  await page.goBack()

  await openCheckoutFromCart(page, pan)
  // Unlike the aborted request above, this one reaches the server: the order exists, but the app
  // doesn't hear of it at first.
  await loseResponse(page, submission)
  const toasts = await recordToasts(page)
  await submitButton(page).tap()
  await page.goBack()
  await expect.poll(toasts).toContain('订单已提交，请在“我的订单”中查看')
  expect(await topPageName(page)).toBe('Cart')
  // Two deliberate purchases make two orders. A third pan here would mean that a repeated request
  // had been taken for a new order.
  expect(await orderedProductIds()).toEqual([panId, panId])

  // No response arrives, so the app can't tell whether the order exists. It must ask the shopper before the same goods
  // are bought again, even if they were chosen in another way.
  await openCheckoutFromCart(page, fruit)
  // Lets the server place the order and then reports a network failure to the app. Without
  // `times`, this also happens to each repetition.
  await page.route(submission, async (route) => (await route.fetch(), await route.abort()))
  await submitButton(page).tap()
  await expect.poll(toasts).toContain('网络不给力')
  await page.goBack()
  // The next checkout has to work normally again.
  await page.unroute(submission)
  await openCheckoutOf(page, fruit)
  await page.getByRole('button', { name: '继续结算' }).tap()
  await expect(checkoutPage(page)).toContainText(fruit.name)
  // The fruit appears once, however often the app has sent its submission.
  expect(await orderedProductIds()).toEqual([fruitId, panId, panId])
})

test('the checkout warns only once of an earlier order whose outcome is unknown', async ({ page, sandbox }) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  // The app can't look into the earlier checkout, because any request for the session `broken`
  // fails with an HTML page instead of JSON. Other sessions go on to the server.
  await page.route(/checkout\/initorder/, (route) =>
    route.request().postDataJSON().sessionId === 'broken'
      ? route.fulfill({ status: 500, body: '<h1>500</h1>' })
      : route.fallback(),
  )
  const [panId, fruitId] = [pan, fruit].map(({ skus }) => skus[0].id)
  // The earlier checkout holds the same goods as the new one in the first round and different
  // goods in the second. The warning is expected in both, since the outcome is unknown.
  for (const storeMpId of [panId, fruitId]) {
    await page.evaluate((storeMpId) => {
      // Imitates what the app stores about a submitted checkout. The function runs in the browser,
      // so the ID has to be passed in as an argument.
      window.$utils.minCache.set('sentCheckout', { mpList: [{ storeMpId, num: 1 }], sessionId: 'broken' })
    }, storeMpId)
    await openCheckoutOf(page, pan)
    const dialog = page.getByRole('dialog').filter({ hasText: '您上次的订单可能已提交' })
    await dialog.getByRole('button', { name: '继续结算' }).tap()
    await expect(checkoutPage(page)).toContainText(pan.name)
    await page.goBack()
    await openCheckoutOf(page, pan)
    // The button alone isn't proof enough of a second warning's absence while loading, so the test
    // waits for the checkout to become usable.
    await expect(submitButton(page)).toBeVisible()
    await page.goBack()
  }
})

test('if a new order can’t be confirmed, submitting again opens the cashier for the same order', async ({
  page,
  sandbox,
}) => {
  // While this is true, neither the socket nor the request for the order's details can confirm the
  // order. Both handlers read it on each call, so setting it to false restores both ways at once.
  let isSilent = true
  await page.routeWebSocket(/socketServer/, (socket) => void (isSilent ? socket.close() : socket.connectToServer()))
  await page.route(/myorder\/detail\/get/, (route) =>
    isSilent ? route.fulfill({ json: failedResponse }) : route.fallback(),
  )
  await openPanCheckout(page, sandbox)
  const toasts = await recordToasts(page)
  await submitButton(page).tap()
  // The app keeps trying for a while before it gives up, so the usual time for a check may not be
  // enough.
  await expect.poll(toasts, { timeout: 20_000 }).toContain('订单生成失败')
  // The checkout must stay open with its goods, because the shopper submits again from here.
  await expect(checkoutPage(page)).toContainText(pan.name)

  // The second request is refused, and its response lacks the order's code. The app must remember the code from the
  // first response.
  isSilent = false
  const refusal = { code: '130029', errorMessage: '订单已提交' }
  await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/checkout/submitorder/post', reply: refusal })
  await submitButton(page).tap()
  await expect.poll(() => topPageName(page)).toBe('OrderConfirmCashier')
  // `toMatchObject` also compares the length of the array, so this proves that there is one order
  // and that the cashier shows it.
  expect(await loadOrders(page)).toMatchObject([{ orderCode: (await topPageQuery(page)).orderCode }])
  const [first, second] = await sandbox.requests('/frontier-trade-web/frontapi/checkout/submitorder/post')
  // Both submissions have to name the same session, which marks them as the same checkout.
  expect(second.body.sessionId).toBe(first.body.sessionId)
})

test('a reload before the cashier opens leads to the cashier of the placed order', async ({ page, sandbox }) => {
  // The socket seems open but never delivers a message, so the app can't learn through it that the
  // order is ready. That leaves time for the reload.
  await page.routeWebSocket(/socketServer/, () => {})
  await openPanCheckout(page, sandbox)
  const response = page.waitForResponse(submission)
  await submitButton(page).tap()
  // The reload must come after the server has answered. Otherwise the test might reload before any
  // order exists.
  await response
  await page.reload()
  await expect.poll(() => topPageName(page), { timeout: 30_000 }).toBe('OrderConfirmCashier')
  // `others` has to be empty, so the reload must not have led to a second order.
  const [{ orderCode }, ...others] = await loadOrders(page)
  expect(others).toEqual([])
  expect((await topPageQuery(page)).orderCode).toBe(orderCode)
})

test('a slow reload while the cashier opens still leads to the cashier of the placed order', async ({
  page,
  sandbox,
}) => {
  await openPanCheckout(page, sandbox)
  // The page has already loaded by now, so the route below catches the reload and not the first
  // visit.
  await expect(submitButton(page)).toBeVisible()
  await page.route(
    ({ pathname }) => pathname === '/',
    async (route) => {
      // Holds the reload back until the order exists, while the old page goes on running. The old
      // page and the new one may thus both try to open the cashier.
      await expect.poll(async () => (await loadOrders(page)).length).toBe(1)
      await page.waitForTimeout(1000) // enough time for the old page to open the payment page
      await route.continue()
    },
  )
  // The tap shouldn't wait for its consequences, as the reload is meant to begin while the order
  // is being placed.
  await submitButton(page).tap({ noWaitAfter: true })
  await page.reload()
  await expect.poll(() => topPageName(page), { timeout: 30_000 }).toBe('OrderConfirmCashier')
  expect(await loadOrders(page)).toHaveLength(1)
})

test('if the shopper leaves the checkout while the order is being placed, the next checkout of the same goods mentions it once', async ({
  page,
  sandbox,
}) => {
  await openPanCheckout(page, sandbox)
  // Two seconds in which the shopper can leave before the response arrives.
  await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/checkout/submitorder/post', delay: 2000 })
  const toasts = await recordToasts(page)
  await submitButton(page).tap()
  // The request must have reached the server before the step back. Otherwise the test might leave
  // before anything was sent.
  await expect.poll(() => sandbox.requests('/frontier-trade-web/frontapi/checkout/submitorder/post')).toHaveLength(1)
  await page.goBack()
  await openCheckoutOf(page, pan)
  await page.getByRole('button', { name: '查看订单' }).tap()
  expect(await toasts()).toContain('订单已提交，请在“我的订单”中查看')
  await expect.poll(() => topPageName(page)).toBe('MyOrderDetail')
  // Looking at the earlier order from the dialog must not place another one.
  expect(await loadOrders(page)).toHaveLength(1)

  await openCheckoutOf(page, pan)
  // This checkout shows no question about the earlier order, which would stand in the way of the
  // tap.
  await submitButton(page).tap()
  await expect.poll(async () => (await loadOrders(page)).length).toBe(2)
})

test('goods leave the cart when they are ordered, also if the shopper has already stepped back to it', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutFromCart(page, pan)
  // The delay has to outlast the step back to the cart, so that the response finds the shopper
  // there.
  await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/checkout/submitorder/post', delay: 3000 })
  const submitResponse = page.waitForResponse(submission)
  await submitButton(page).tap()
  await expect.poll(() => sandbox.requests('/frontier-trade-web/frontapi/checkout/submitorder/post')).toHaveLength(1)
  await page.goBack()
  const line = pageNamed(page, 'Cart').locator('.cart-line').filter({ hasText: pan.name })
  // The order isn't confirmed yet, so the line has to be there still. This also rules out that the
  // last check passes on a cart that hasn't loaded.
  await expect(line).toBeVisible()
  await submitResponse
  // The cart is already open and isn't entered again, so it must drop the line by itself when the
  // response arrives.
  await expect(line).toBeHidden()
})

test('the checkout still has its goods after an expired login was renewed', async ({ page, sandbox }) => {
  // The number is kept because the second login has to lead to the same account. Another member's
  // checkout wouldn't hold these goods.
  const mobile = newMobileNumber()
  await openApp(page)
  await sandbox.logIn(page, { mobile, hasAddresses: true })
  await openCheckoutFromCart(page, fruit)
  await expect(checkoutPage(page)).toContainText(fruit.name)
  // The login expires while the checkout is open, so the goods have to survive the detour through
  // the login page.
  await expireLogin(page)
  await logInByCode(page, sandbox, mobile)
  await expect(checkoutPage(page)).toContainText(fruit.name)
})

test('no order is placed if the total, payment method or delivery date has changed unseen', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(
    page,
    nearbyProducts.find(({ skus: [sku] }) => sku.price > 45)!,
  )
  await checkoutPage(page).getByRole('tab', { name: '到店自提' }).tap()
  // Waits until pickup has taken effect, so that the later switch back is a real change of the
  // total.
  await expect(checkoutPage(page).getByText('选择自提时间')).toBeVisible()
  // The switch to delivery now takes a second. The submission below is tapped within that time,
  // while the old total is still on the screen.
  await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/checkout/user/delivery/update', delay: 1000 })
  const toasts = await recordToasts(page)
  await checkoutPage(page).getByRole('tab', { name: '物流配送' }).tap()
  await submitButton(page).tap()
  await expect.poll(toasts).toContain('订单金额有变化')

  // The total stays the same. But the server has saved the payment method, although the shopper was told that this had
  // failed.
  const payWay = checkoutPage(page).getByRole('button', { name: /^支付方式/ })
  await payWay.tap()
  await page.getByRole('radio', { name: '货到付款' }).tap()
  // The server saves the new payment method, but the app sees a network failure, so the two now
  // disagree.
  await page.route(/payType\/update/, async (route) => (await route.fetch(), await route.abort()))
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  await expect.poll(toasts).toContain('网络不给力')
  // More than one sheet may have such a button, and the last one belongs to the sheet on top.
  await page.getByRole('button', { name: '关闭' }).last().tap()
  // The app still shows the old method after the apparent failure. This makes the change unseen.
  await expect(payWay).toContainText('在线支付')
  await submitButton(page).tap()
  await expect.poll(toasts).toContain('订单信息有变化')
  // After the refusal, the checkout shows what the server has saved, and the shopper can decide
  // again.
  await expect(payWay).toContainText('货到付款')

  // After midnight, parcels arrive a day later. Only the name of the delivery method shows this.
  const shownToasts = await recordToasts(page)
  // Read by the handler below on each response, so a new value takes effect the next time the
  // checkout is loaded.
  let comes = '普通快递 1月15日送达'
  await page.route(/checkout\/initorder/, async (route) => {
    const response = await route.fetch()
    const { data, ...reply } = await response.json()
    data.deliveryMode.name = comes
    await route.fulfill({ json: { ...reply, data } })
  })
  const path = '/frontier-trade-web/frontapi/checkout/submitorder/post'
  // The refusal makes the app load the checkout again, which brings the new date.
  await sandbox.planResponse({ path, reply: { code: '280094' } })
  await submitButton(page).tap()
  await expect.poll(shownToasts).toContain('页面停留时间过长，请重新提交订单')
  await expect(checkoutPage(page)).toContainText(comes)

  // Some services have no code for a changed delivery time, and only send a message.
  comes = '普通快递 1月16日送达'
  const reply = { code: '1', message: '配送或自提时间有变化，请重新确认' }
  await sandbox.planResponse({ path, reply })
  await submitButton(page).tap()
  await expect.poll(shownToasts).toContain(reply.message)
  await submitButton(page).tap()
  // The same toast was already shown for the payment method. The second recorder started after
  // that, so it proves that the toast appears again.
  await expect.poll(shownToasts).toContain('订单信息有变化')
  // Several submissions were tapped in this test, and none of them may have become an order.
  expect(await loadOrders(page)).toEqual([])
})

test('the checkout shows the old and the new total when a price changes, and quick taps enter no payment password', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  // A fixed member instead of a new one, as the steps below need points to spend and a payment
  // password.
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openCheckoutOf(page, pan)
  const sum = checkoutPage(page).locator('[aria-live]')
  await expect(sum).toContainText('¥')
  // Removes everything up to the last `¥` and all whitespace, so a text such as `合计 ¥ 129.00`
  // gives 129. The `s` flag lets the dot match line breaks too.
  let shown = Number((await sum.innerText()).replace(/.*¥|\s/gs, ''))
  await page.route(/checkout\/initorder/, async (route) => {
    const response = await route.fetch()
    const { data, ...reply } = await response.json()
    // `shown` is read when the response is built, so each load is 10 above what the shopper sees.
    // From 129, the first dialog says 129.00 to 139.00, and the second 139.00 to 149.00.
    await route.fulfill({ json: { ...reply, data: { ...data, finalAmount: shown + 10 } } })
  })
  // The first code means that a price has changed, the second that the server has forgotten the checkout.
  for (const code of ['130213', '280094']) {
    await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/checkout/submitorder/post', reply: { code } })
    await submitButton(page).tap()
    const dialog = page.getByRole('dialog').filter({ hasText: '您购买的商品价格发生了变化，请重新确认' })
    await expect(dialog).toContainText(`应付金额由¥${shown.toFixed(2)}变为¥${(shown + 10).toFixed(2)}`)
    await dialog.getByRole('button', { name: '继续结算' }).tap()
    // The dialog of the first round must be gone, or the second round could find it instead of its
    // own.
    await expect(dialog).toHaveCount(0)
    // Once the shopper has agreed, the new total is the one that the next dialog has to call the
    // old one.
    shown += 10
  }

  await checkoutPage(page)
    .getByRole('button', { name: /^积分.*去选择/ })
    .tap()
  await page.getByRole('switch').tap()
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  // The sheet has to close first, because the position of the button is measured next.
  await expect(page.getByRole('switch')).toHaveCount(0)
  // Measured once, before the popup opens. The taps then hit the same spot on the screen, whatever
  // lies there by that time, just like the taps of an impatient finger.
  const { x, y, width, height } = (await submitButton(page).boundingBox())!
  for (let taps = 0; taps < 5; taps++) {
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await page.waitForTimeout(100)
  }
  // The name of the field tells how many digits were entered. It must still say 0, so no tap may
  // have reached a key.
  const boxes = page.getByRole('button', { name: '6位密码，已输入0位' })
  await expect(boxes).toBeVisible()

  // The field for the payment password must stay uncovered when the phone is turned or unfolded.
  const isPasswordFieldUncovered = () =>
    boxes.evaluate((element) => {
      const { left, top, bottom, width } = element.getBoundingClientRect()
      // Probes the middle of the field, 2 pixels inside its upper and its lower edge, for the
      // topmost element there.
      const points = [top + 2, bottom - 2].map((y) => document.elementFromPoint(left + width / 2, y))
      // A point outside the screen gives null, which `contains` answers with false. A field that
      // is cut off therefore fails just like one that is covered.
      return points.every((found) => element.contains(found))
    })
  for (const [width, height] of [
    [844, 390],
    [600, 360],
    [720, 800],
  ]) {
    await page.setViewportSize({ width, height })
    // Polls, because the layout needs a moment to adapt to the new size.
    await expect.poll(isPasswordFieldUncovered, `${width}×${height}`).toBe(true)
  }
  await page.getByRole('button', { name: '忘记密码' }).tap()
  await expect(pageNamed(page, 'MyPaySet')).toBeVisible()
})

test('closing the password popup while the password is being checked places no order, even if the popup opens again', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openCheckoutOf(page, pan)
  await checkoutPage(page)
    .getByRole('button', { name: /^积分.*去选择/ })
    .tap()
  await page.getByRole('switch').tap()
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  await expect(page.getByRole('switch')).toHaveCount(0)

  const path = '/membra-web/frontapi/verifi/paypassword/validate/get'
  const reply = { code: '0', data: { validated: 1, sign: 'signature' } }
  // Two uses: one for the check that is abandoned, one for the password that is entered again.
  await sandbox.planResponse({ path, times: 2, reply })
  const orders = () => sandbox.requests('/frontier-trade-web/frontapi/checkout/submitorder/post')
  const popup = page.getByRole('dialog', { name: '请输入支付密码' })
  async function enterPassword() {
    await submitButton(page).tap()
    // `exact` is needed because the name of the password field contains digits as well, such as
    // `已输入3位`.
    for (const digit of '730519') await page.getByRole('button', { name: digit, exact: true }).tap()
  }
  // Holds the first check, so that the popup can be closed and opened again before the answer
  // comes. The second check isn't held.
  const respond = await holdRequests(page, path, 1)
  const check = page.waitForResponse(`**${path}`)
  await enterPassword()
  await popup.getByRole('button', { name: '关闭' }).tap()
  await submitButton(page).tap()
  // The popup starts again with no digits, so the late answer belongs to an attempt that is over.
  await expect(popup.getByRole('button', { name: '6位密码，已输入0位' })).toBeVisible()
  respond()
  await check
  await page.waitForTimeout(500) // enough time for the order to be sent
  // The late approval must not submit the order on behalf of the new popup, in which nothing has
  // been entered.
  expect(await orders()).toEqual([])
  await popup.getByRole('button', { name: '关闭' }).tap()
  await enterPassword()
  // Proves that the way to the order still works, and that the signature from the check is sent
  // along. One entry in the list means one submission.
  await expect.poll(async () => (await orders()).map(({ body }) => body.sign)).toEqual(['signature'])
})

test('the checkout shows a product’s old and new price if it has risen since the cart was loaded', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  const { price } = pan.skus[0]
  await openCheckoutFromCart(page, pan)
  await expect(submitButton(page)).toBeVisible()
  await page.route(/checkout\/initorder|cart\/info\/list/, async (route) => {
    const text = await (await route.fetch()).text()
    // Works on the raw text, so it reaches any key that ends in `rice` and holds this price,
    // however deeply nested. The comma keeps longer numbers from matching.
    const body = text.replaceAll(`rice":${price},`, `rice":${price + 10},`)
    await route.fulfill({ contentType: 'application/json', body })
  })
  // A change after the `#` alone wouldn't load the document again, so a blank page comes in
  // between.
  await page.goto('about:blank')
  await page.goto('/#/cart')
  const cart = pageNamed(page, 'Cart')
  await expect(cart.locator('.cart-line').filter({ hasText: pan.name })).toContainText('139')
  await cart.getByRole('button', { name: '去结算(1)' }).tap()
  const dialog = page.getByRole('dialog').filter({ hasText: '您购买的商品价格发生了变化，请重新确认' })
  await expect(dialog).toContainText(`${pan.name}由¥${price.toFixed(2)}变为¥${(price + 10).toFixed(2)}`)
  await dialog.getByRole('button', { name: '取消' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).not.toContain('OrderConfirm')
})

test('the checkout continues without goods that are no longer sold, and closes if none are left', async ({
  page,
  sandbox,
}) => {
  const initOrder = '/frontier-trade-web/frontapi/checkout/initorder/post'
  // Plans a refusal of the next checkout that names the first SKU of the given product as invalid.
  // It has to be called before the checkout opens, because the request is sent on opening.
  const refuseAsInvalid = ({ name, skus: [{ id: mpId }] }: typeof pan) =>
    sandbox.planResponse({
      path: initOrder,
      reply: { code: '130211', errorMessage: '商品已失效', data: [{ mpId, mpName: name, mainPictureUrl: '' }] },
    })
  const removeInvalidGoods = () => page.getByRole('button', { name: '删除失效商品' }).tap()
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutFromCart(page, pan)
  await expect(checkoutPage(page)).toContainText(pan.name)
  // The pan stays in the cart, which the next step relies on.
  await page.goBack()
  await refuseAsInvalid(pan)
  // The cart now has 2 lines, the pan and the fruit, and the button counts both.
  await openCheckoutFromCart(page, fruit, 2)
  await removeInvalidGoods()
  await expect(checkoutPage(page)).toContainText(fruit.name)
  await expect(checkoutPage(page)).not.toContainText(pan.name)
  await page.goBack()
  await refuseAsInvalid(fruit)
  // The count has dropped from 2 to 1, so the invalid pan must have left the cart as well as the
  // checkout.
  await page.getByRole('button', { name: '去结算(1)' }).tap()
  await removeInvalidGoods()
  // The fruit was the last product, so nothing remains to be ordered and the shopper ends up in
  // the cart.
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Cart'])

  await refuseAsInvalid(fruit)
  // The same case without the cart: two products are bought directly, and one of them is refused.
  await openCheckoutOf(page, fruit, pan)
  await removeInvalidGoods()
  await expect(checkoutPage(page)).toContainText(pan.name)
  await expect(checkoutPage(page)).not.toContainText(fruit.name)
  await page.goBack()

  // The server refuses goods that aren't part of this purchase. Removing them would change nothing, so the checkout
  // closes.
  await refuseAsInvalid(fruit)
  await openCheckoutOf(page, pan)
  await removeInvalidGoods()
  await expect.poll(() => namesOfOpenPages(page)).not.toContain('OrderConfirm')
})

test('the checkout shows a changed price and a missing address one after the other, not as a failure to load', async ({
  page,
  sandbox,
}) => {
  // The replies are planned for the same path and meant for two loads in a row: the first reports
  // the price, the next one the missing address.
  for (const code of ['130213', '130190'])
    await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/checkout/initorder/post', reply: { code } })
  await openPanCheckout(page, sandbox)
  // Agreeing to the new price loads the checkout again, which brings the second reply.
  await page.getByRole('button', { name: '继续结算' }).tap()
  await expect(page.getByRole('dialog')).toContainText('您还没有收货地址')
  await expect(checkoutPage(page)).not.toContainText('没有加载成功')
  await page.getByRole('button', { name: '取消' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).not.toContain('OrderConfirm')
})

test('if the shopper leaves the cashier before it has loaded, the next checkout of the same goods mentions the order', async ({
  page,
  sandbox,
}) => {
  // The handler neither answers nor aborts, so the script stays pending. It is set before the app
  // opens, in case the app fetches the script early.
  await page.route('**/assets/cashier-*.js', () => {}) // the code of the payment page never arrives
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, pan)
  await submitButton(page).tap()
  // The page itself opens, although its content can't load. The shopper thus leaves without having
  // seen the order.
  await expect(pageNamed(page, 'OrderConfirmCashier')).toBeVisible()
  await page.goBack()
  await openCheckoutOf(page, pan)
  // This text says that the order was submitted, while the dialog for an unknown outcome says that
  // it may have been.
  const dialog = page.getByRole('dialog').filter({ hasText: '您上次的订单已提交' })
  await expect(dialog).toBeVisible()
  await dialog.getByRole('button', { name: '继续结算' }).tap()

  // Once the shopper has seen the order in the list of orders, the app no longer mentions it.
  await submitButton(page).tap()
  await expect(pageNamed(page, 'OrderConfirmCashier')).toBeVisible()
  await page.goBack()
  await openPage(page, 'MyOrderList')
  // Two orders, one from each checkout. Waiting for both ensures that the list has really shown
  // them before the shopper leaves it.
  await expect(pageNamed(page, 'MyOrderList').getByRole('article')).toHaveCount(2)
  await page.goBack()
  await openCheckoutOf(page, pan)
  await expect(submitButton(page)).toBeVisible()
  // Comes after the wait for the button, since a dialog could still turn up while the checkout
  // loads.
  await expect(dialog).toHaveCount(0)
})

test('a deposit needs the shopper’s consent only if the retailer has a deposit agreement', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await page.evaluate((storeMpId) => {
    const { minCache, router } = window.$utils
    // Hands the purchase straight to the checkout through the cache that it reads its parameters
    // from. This has to happen before the page is pushed.
    minCache.set('OrderConfirmParams', { businessType: 13, mpList: [{ storeMpId, num: 1 }] })
    void router.push({ name: 'OrderConfirm' })
  }, productByName('阳澄湖大闸蟹').skus[0].id)
  const tick = checkoutPage(page).getByRole('checkbox', { name: '同意支付定金不退协议' })
  const toasts = await recordToasts(page)
  await submitButton(page).tap()
  await expect.poll(toasts).toContain('请同意支付定金协议，否则无法提交订单')
  // The checkbox and this button share a name. The button opens the text of the agreement, and the
  // checkbox shows whether it was accepted.
  await checkoutPage(page).getByRole('button', { name: '同意支付定金不退协议' }).tap()
  const sheet = page.getByRole('dialog', { name: '定金协议' })
  await expect(sheet).toContainText('定金不予退还')
  await sheet.getByRole('button', { name: '同意', exact: true }).tap()
  // Agreeing in the sheet must tick the box without another tap.
  await expect(tick).toBeChecked()

  // An empty list stands for a retailer without an agreement. The reload below makes the app ask
  // for the list again.
  const reply = { code: '0', data: [] }
  await sandbox.planResponse({ path: '/membra-web/frontapi/common/entryTerms/list', reply, times: 9 })
  await page.reload()
  // Waits for the hint about the deposit, so that the missing checkbox isn't just a page that
  // hasn't loaded yet.
  await expect(checkoutPage(page)).toContainText('预售商品定金不退哦')
  await expect(tick).toHaveCount(0)
  await submitButton(page).tap()
  await expect(pageNamed(page, 'OrderConfirmCashier')).toBeVisible()
})
