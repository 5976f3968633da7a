/*
 * Drives a shop's checkout in a browser page and checks both what the shopper sees and which
 * requests reached the sandbox. Small helpers open the app, log a shopper in and bring up a
 * checkout. The tests then tap through it and read the recorded request bodies back. Trouble is
 * arranged beforehand, by planned replies, held or lost requests, or route handlers that rewrite a
 * reply, and it has to be in place before the tap that triggers the call. Locators are evaluated
 * anew at each use, so those made before a reload or a second order still work afterwards.
 */
import type { Locator, Page, Route } from '@playwright/test'
import { productByName, nearbyProducts } from '../../sandbox/world/goods/goods'
import {
  expect,
  holdRequests,
  loseResponse,
  loseRequest,
  recordToasts,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  postToServer,
  test,
  type Sandbox,
} from '../shopper'
import { openCheckoutOf, openCheckoutFromProduct, fillAddress } from './buying'

/**
 * The common prefix of the checkout calls. The sandbox takes it as a path, while page routes need
 * `**` in front of it, because a glob there is matched against the whole address.
 */
const calls = '/frontier-trade-web/frontapi/checkout'
const [fruit, pan] = ['徐闻凤梨', '麦饭石不粘平底锅'].map(productByName)

/**
 * Returns a locator and not a loaded page, so a test that needs loaded content has to wait for it
 * by an expectation or a tap.
 */
async function openPanCheckout(page: Page, sandbox: Sandbox) {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, pan)
  return pageNamed(page, 'OrderConfirm')
}

test('a lost request and a double tap place only one order, but buying the goods again places another', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  // The maker's number is given just once, in this address. It has to survive the way through the
  // product page to the order, where it is expected as `extField1`.
  await page.goto('/#/mine?makerNum=800000')
  await expect(pageNamed(page, 'Mine')).toBeVisible()
  await openCheckoutFromProduct(page, fruit.skus[0].id)

  const checkout = pageNamed(page, 'OrderConfirm')
  await checkout.getByText('世纪大道100号12楼').tap()
  await pageNamed(page, 'MyAddress').getByText('天平路320弄6号502室').tap()
  await expect(checkout).toContainText('天平路320弄6号502室')
  await checkout.getByPlaceholder('给商家留言').fill('放在门口')

  // Planned before the tap, so that the first submission fails and the app has to send it again by
  // itself.
  await sandbox.planResponse({ path: `${calls}/submitorder/post`, fails: true })
  await checkout.getByRole('button', { name: '提交订单' }).dblclick()

  // The payment page has replaced the checkout, so a step back leads to the product.
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Mine', 'ProductDetail', 'OrderConfirmCashier'])
  const [noteRequest] = await sandbox.requests(`${calls}/user/remark/update`)
  expect(noteRequest.body.note).toBe('放在门口')
  const sentSubmissions = () => sandbox.requests(`${calls}/submitorder/post`)
  const submittedSessionIds = async () => (await sentSubmissions()).map(({ body }) => body.sessionId)
  // Comparing the rest with `[first]` demands exactly two submissions with the same id. Ids A, A
  // pass. A alone gives `[undefined]`, A, A, A gives two leftovers, and A, B gives a different id,
  // so each of these fails.
  const [first, again, ...others] = await submittedSessionIds()
  expect([again, ...others]).toEqual([first])
  // The order names the maker who brought the shopper here, although this maker has shared none of these goods.
  expect((await sentSubmissions())[0].body.extField1).toBe('800000')

  // A second order of the same goods is a new purchase, even if the app was closed as soon as the payment page
  // appeared.
  await expect(pageNamed(page, 'OrderConfirmCashier')).toContainText('¥')
  // Leaving for a blank page unloads the app and everything it holds in memory. Only what it has
  // stored in the browser or on the server can still influence the next order.
  await page.goto('about:blank')
  await openCheckoutFromProduct(page, fruit.skus[0].id)
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  // The ids sent so far are A, A and now B, so the set has two members. If the app reused the
  // finished checkout's id, the size would stay 1 and the poll would time out.
  await expect.poll(async () => new Set(await submittedSessionIds()).size).toBe(2)
})

test('while an order is being submitted, nothing in the checkout can be changed', async ({ page, sandbox }) => {
  const checkout = await openPanCheckout(page, sandbox)
  const note = checkout.getByPlaceholder('给商家留言')
  await note.fill('放在门口')
  const call = `${calls}/user/remark/update`
  // Keeps the note's request unanswered, which holds the submission in its first stage until
  // `respond` is called.
  const respond = await holdRequests(page, call)
  // The wait is set up before the tap, since a request sent earlier than the wait would be missed.
  // Awaiting it after the tap proves that the submission has begun before the fields are touched.
  const request = page.waitForRequest(`**${call}`)
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await request
  await note.tap({ force: true }) // forced, since a finger can also touch a field that is locked
  // The key goes to whatever has the focus. If the tap had focused an editable note, its value
  // would now contain a 7.
  await page.keyboard.type('7')
  await checkout.getByText('支付方式').tap({ force: true })
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(note).toHaveValue('放在门口')
  respond()
  await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirmCashier')
  // The list has to hold exactly one note. A second entry would mean that the change attempted
  // meanwhile was sent too.
  expect((await sandbox.requests(call)).map(({ body }) => body.note)).toEqual(['放在门口'])
})

test('each of two tabs shows the goods of its own checkout after a reload', async ({ page, context, sandbox }) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, fruit)
  const note = page.getByPlaceholder('给商家留言')
  await note.fill('放在门口')
  await note.blur()
  // Waits until the server has the note, so that the reload below can't overtake the request.
  await expect.poll(() => sandbox.requests(`${calls}/user/remark/update`)).toHaveLength(1)

  // A page of the same context shares cookies and local storage with the first tab, which is why
  // no second login is needed. Session storage belongs to each tab alone.
  const other = await context.newPage()
  await openApp(other)
  // The second checkout is opened before the first tab reloads. If the tabs shared one record of
  // the current checkout, the first would now come back with the pan instead of the fruit.
  await openCheckoutOf(other, pan)
  await expect(pageNamed(other, 'OrderConfirm')).toContainText(pan.name)

  await page.reload()
  await expect(pageNamed(page, 'OrderConfirm')).toContainText(fruit.name)
  await expect(note).toHaveValue('放在门口')
  await other.reload()
  await expect(pageNamed(other, 'OrderConfirm')).toContainText(pan.name)
})

/**
 * Opens a checkout whose two products come from different stores, so that each store has its own
 * rows. The wait for two delivery rows makes sure that `first()` and `last()` mean different
 * stores when a test uses them.
 */
async function openTwoStoreCheckout(page: Page, sandbox: Sandbox) {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, pan, productByName('直筒牛仔裤'))
  const checkout = pageNamed(page, 'OrderConfirm')
  // The name is matched from its start, because a row's accessible name also contains its current
  // value, and a label may occur inside another row's value. The text goes into the pattern
  // unescaped, so it must not contain special characters.
  const rows = (name: string) => checkout.getByRole('button', { name: new RegExp(`^${name}`) })
  await expect(rows('配送方式')).toHaveCount(2)
  // Matches whichever dialog is open at the moment of use. While two are open, an action on the
  // sheet's content may match twice and fail.
  const sheet = page.getByRole('dialog')
  return { checkout, rows, sheet }
}

/** Opens the checkout of a product from a store that also offers pickup. */
async function openNearbyCheckout(page: Page, sandbox: Sandbox) {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  // Takes the first nearby product whose first SKU costs more than 45. The other SKUs aren't
  // looked at, and the exclamation mark merely silences the compiler if no product qualifies.
  await openCheckoutOf(
    page,
    nearbyProducts.find(({ skus: [sku] }) => sku.price > 45)!,
  )
  return pageNamed(page, 'OrderConfirm')
}

/**
 * Requests an invoice with the sheet's preselected type, which the callers later see as an
 * ordinary invoice to a person. It takes two taps: the first asks for the invoice, the second
 * confirms it. The function doesn't wait for the row to change, so callers check that themselves.
 */
async function requestInvoice(row: Locator, sheet: Locator) {
  await row.tap()
  await sheet.getByPlaceholder('您的姓名').fill('小满')
  await sheet.getByPlaceholder('邮件').fill('xiaoman@example.com')
  await sheet.getByRole('button', { name: '申请开票' }).tap()
  await sheet.getByRole('button', { name: '确认' }).tap()
}

test('choosing a pickup point or an invoice’s address for one store leaves the other store and the delivery address unchanged', async ({
  page,
  sandbox,
}) => {
  const { checkout, rows, sheet } = await openTwoStoreCheckout(page, sandbox)

  await rows('配送方式').last().tap()
  await sheet.getByRole('radio', { name: '自提点自提' }).tap()
  await sheet.getByText('请选择自提点').tap()
  // The second point is taken here and the first one later, so that the two updates must carry
  // different ids.
  await pageNamed(page, 'OrderConfirmSelectAddress').getByRole('radio').nth(1).tap()
  const point = sheet.getByRole('button', { name: /^自提信息/ })
  await expect(point).not.toContainText('请选择')
  // Switching to another mode and back inside the open sheet must not discard the point that was
  // just picked.
  await sheet.getByRole('radio', { name: '次日达' }).tap()
  await sheet.getByRole('radio', { name: '自提点自提' }).tap()
  await expect(point).not.toContainText('请选择')
  await sheet.getByRole('button', { name: '确定' }).tap()
  await expect(rows('自提点')).not.toContainText('请选择')
  await rows('自提点').tap()
  await pageNamed(page, 'OrderConfirmSelectAddress').getByRole('radio').first().tap()
  // Two updates are expected: one from confirming the sheet, one from picking a point directly
  // through the row. The switching back and forth inside the sheet must not have sent any of its
  // own.
  await expect.poll(() => sandbox.requests(`${calls}/user/delivery/update`)).toHaveLength(2)
  const [first, second] = await sandbox.requests(`${calls}/user/delivery/update`)
  // The request names the point twice, as a plain id and inside an object. Building the expected
  // object from the plain id checks that both agree, while the equal name and order id show that
  // mode and store stayed the same.
  const pickupAddress = { id: second.body.pickupAddressId }
  expect(second.body).toMatchObject({ name: first.body.name, orderId: first.body.orderId, pickupAddress })
  expect(pickupAddress.id).not.toBe(first.body.pickupAddressId)

  await rows('开具发票').first().tap()
  await sheet.getByText('纸质发票').tap()
  await sheet.getByPlaceholder('您的姓名').fill('小满')
  // The sheet starts with the delivery address as the address for the paper invoice, so the button
  // is found by that text.
  await sheet.getByRole('button', { name: /世纪大道100号12楼/ }).tap()
  await pageNamed(page, 'MyAddress').getByText('天平路320弄6号502室').tap()
  await sheet.getByRole('button', { name: '申请开票' }).tap()
  await sheet.getByRole('button', { name: '确认' }).tap()
  // An array demands exactly as many rows as patterns, in this order. The first store has the
  // invoice and the second still has none.
  await expect(rows('开具发票')).toHaveText([/普通发票\s*个人-小满/, /本次不开具发票/])
  await expect(checkout).toContainText('世纪大道100号12楼')
  const [{ body }] = await sandbox.requests(`${calls}/invoice/update`)
  expect(body.goodReceiverAddress).toContain('天平路320弄6号502室')
  // The address list serves both purposes, so picking an entry for the invoice could wrongly
  // change the delivery address. No such update may have been sent.
  expect(await sandbox.requests(`${calls}/user/address/update`)).toHaveLength(0)
})

test('a VAT invoice can only be made out to a company that the retailer has approved', async ({ page, sandbox }) => {
  await openApp(page)
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openCheckoutOf(page, pan)
  const invoice = pageNamed(page, 'OrderConfirm').getByRole('button', { name: /^开具发票/ })
  await invoice.tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByText('增值税发票').tap()
  await sheet.getByRole('button', { name: '选择抬头' }).tap()
  // The digit after the company's name keeps buttons without one out of the match. The array below
  // then demands that a single title is left.
  const titles = sheet.getByRole('button', { name: /公司 \d/ })
  await expect(titles).toHaveText([/上海晴川设计有限公司/])
  await expect(sheet.getByText('抬头由商家录入')).toBeVisible()
  await expect(sheet.getByRole('button', { name: '新增抬头' })).toHaveCount(0)
  // Works without `first()` because exactly one title was found above. With several matches the
  // tap would fail.
  await titles.tap()
  await sheet.getByRole('button', { name: '申请开票' }).tap()
  await sheet.getByRole('button', { name: '确认' }).tap()
  await expect(invoice).toContainText(/增值税发票\s*单位-上海晴川设计有限公司/)
})

test('if the checkout isn’t divided by stores, both stores show the same note and the same invoice', async ({
  page,
  sandbox,
}) => {
  // The real server still handles the call and just the reply is changed. Fields set to undefined
  // disappear when the reply is turned into JSON, so the app receives neither the division by
  // stores nor a store name.
  await page.route(`**${calls}/initorder/post`, async (route) => {
    const { data, ...reply } = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, data: { ...data, children: undefined, storeName: undefined } } })
  })
  const { checkout, rows, sheet } = await openTwoStoreCheckout(page, sandbox)
  await expect(checkout.getByText('共1件'), 'each counts its own').toHaveCount(2)
  await expect(checkout.getByText('小计：'), 'what one of them costs isn’t told').toHaveCount(0)
  const names = checkout.getByRole('heading', { level: 2 })
  // The pattern allows no digits at all, so a heading made of a store's number would fail.
  await expect(names, 'by the goods, where nothing else names the stores').toHaveText([/^\D+$/, /^\D+$/])
  await requestInvoice(rows('开具发票').first(), sheet)
  // One request was made through the first row, yet both rows must show it, since the undivided
  // checkout has a single invoice.
  await expect(rows('开具发票')).toHaveText([/个人-小满/, /个人-小满/])
  const notes = checkout.getByPlaceholder('给商家留言')
  // Both fields stand for one note, so the later text replaces the earlier one in the first field
  // as well.
  await notes.first().fill('放在门口')
  await notes.last().fill('别按门铃')
  await expect(notes.first()).toHaveValue('别按门铃')
})

test('a discount code that is typed in at the checkout lowers the sum at once, also after a reload', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await postToServer(page, '/hermes-web/frontapi/mydiscountcode/bind/add', { referralCode: 'BIG50' })
  await openCheckoutOf(page, pan)
  const checkout = pageNamed(page, 'OrderConfirm')
  const row = checkout.getByRole('button', { name: /^优惠码/ })

  await row.tap()
  await page.getByRole('button', { name: '添加优惠码' }).tap()
  const field = page.getByRole('textbox', { name: '请输入优惠码' })
  await field.fill('hello5')
  // The app gets no answer to its attempt to add the code and still has to finish the job. The tap
  // on the checkbox further down needs exactly one match, so a code listed twice would fail there.
  await loseResponse(page, '/mydiscountcode/bind/add')
  // Holds back the reload of the checkout that follows the new code. Everything up to `respond()`
  // therefore happens while the old sum is still displayed.
  const respond = await holdRequests(page, 'initorder/post', 1)
  await page.getByRole('button', { name: '添加', exact: true }).tap()
  await expect(field).toBeHidden()
  await page.getByRole('button', { name: '添加优惠码' }).tap()
  // The field must come back empty, without the code that was just sent.
  await expect(field).toHaveValue('')
  await field.fill('MORE') // the field accepts the next code while the checkout is still loading
  await page.getByRole('button', { name: '取消', exact: true }).tap()
  respond()
  // The code was typed in small letters but is listed in capitals. It isn't applied by being
  // added: the shopper has to tick and confirm it.
  await page.getByRole('checkbox', { name: 'HELLO5' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(row).toContainText('-¥5.00')
  // With 5.00 taken off, 124.00 remains, so the sum was 129.00 before. The other code, bound at
  // the start, must not be deducted.
  await expect(checkout.locator('[aria-live]')).toContainText('¥124.00')
  await page.reload()
  await expect(row).toContainText('-¥5.00')
  await expect(checkout.locator('[aria-live]')).toContainText('¥124.00')
})

test('an expired checkout opens again with the chosen delivery mode and invoice', async ({ page, sandbox }) => {
  const { checkout, rows, sheet } = await openTwoStoreCheckout(page, sandbox)
  await rows('配送方式').last().tap()
  await sheet.getByRole('radio', { name: '次日达' }).tap()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await expect(rows('配送方式').last()).toContainText('次日达')
  await requestInvoice(rows('开具发票').first(), sheet)
  // Remembers the sum including the dearer or cheaper delivery, to compare it with the sum after
  // the checkout has been rebuilt.
  const sum = await checkout.locator('[aria-live]').textContent()

  // Removes the checkout's id from the response, as if the server had forgotten this checkout.
  await page.route('**/checkout/initorder/post', (route) =>
    route.continue({ postData: { ...route.request().postDataJSON(), sessionId: undefined } }),
  )
  // From here on the calls that load the checkout carry no session id, so each of them starts a
  // new checkout with default choices. This refusal makes the app load one, and it then has to
  // repeat the shopper's choices there.
  await sandbox.planResponse({ path: `${calls}/submitorder/post`, reply: { code: '280094' } })
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  // The first invoice request came from the shopper and the second from the app while restoring.
  // Waiting for it keeps the checks below from passing on the old checkout's rows.
  await expect.poll(() => sandbox.requests(`${calls}/invoice/update`)).toHaveLength(2)
  await expect(rows('配送方式')).toHaveText([/普通快递/, /次日达/])
  await expect(rows('开具发票')).toHaveText([/普通发票\s*个人-小满/, /本次不开具发票/])
  // An equal sum shows that the delivery mode was restored on the server's side too, and not
  // merely in the row's text.
  await expect(checkout.locator('[aria-live]')).toHaveText(sum!)

  // The choices are also restored if the shopper does something else before submitting, such as adding a discount code.
  await rows('优惠码').tap()
  await page.getByRole('button', { name: '添加优惠码' }).tap()
  await page.getByPlaceholder('请输入').last().fill('hello5')
  await page.getByRole('button', { name: '添加', exact: true }).tap()
  // Adding a code loads the checkout again, once more without an id, so the invoice has to be sent
  // a third time.
  await expect.poll(() => sandbox.requests(`${calls}/invoice/update`)).toHaveLength(3)
  await sheet.getByRole('button', { name: '关闭' }).tap()
  await expect(rows('配送方式')).toHaveText([/普通快递/, /次日达/])
})

test('the shopper can change between delivery to a pickup point and pickup in the store', async ({ page, sandbox }) => {
  // Index 1, for example, becomes the point with id 2, whose address ends in 2号. The ids are
  // strings because they are compared strictly with the id in the request.
  const points = ['翠湖超市', '望江家园'].map((name, index) => ({
    id: `${index + 1}`,
    lat: 31.2,
    lng: 121.5,
    detailAddress: `${name}自提点`,
    fullAddress: `陆家嘴环路${index + 1}号`,
  }))
  // Replaces the store's own delivery (code 23) with delivery to a pickup point (code 25).
  await page.route(/checkout\/(initorder|user\/delivery)/, async (route) => {
    const sent = route.request().postDataJSON()
    // The sandbox's server knows code 23 and not 25, so the request is translated on its way there
    // and the reply on its way back. Other codes pass unchanged.
    const response = await route.fetch({ postData: { ...sent, code: sent.code === '25' ? '23' : sent.code } })
    // The replacement works on the raw text, which catches the code at any depth of the reply. It
    // relies on JSON without spaces after the colon.
    const { data, ...reply } = JSON.parse((await response.text()).replaceAll('"code":"23"', '"code":"25"'))
    for (const option of data.deliveryList)
      if (option.code === '25') Object.assign(option, { pickupAddressList: points, estimateDateTimeList: [] })
    // A point is attached only in pickup-point mode, and only if the request named one. The first
    // load names none, so the row then asks the shopper to choose.
    const isAtPoint = data.deliveryMode.code === '25'
    const pickupAddress = isAtPoint ? points.find(({ id }) => id === sent.pickupAddressId) : undefined
    Object.assign(data.deliveryMode, { pickupAddress, pickupAddressId: pickupAddress?.id })
    await route.fulfill({ json: { ...reply, data } })
  })
  const checkout = await openNearbyCheckout(page, sandbox)
  const point = checkout.getByRole('button', { name: /^自提点/ })
  await expect(point).toContainText('请选择自提点')
  await checkout.getByRole('tab', { name: '到店自提' }).tap()
  await expect(checkout.getByText('选择自提时间')).toBeVisible()
  const sent = checkout.getByRole('tab', { name: '物流配送' })
  await sent.tap()
  // No point was chosen before the visit to the other tab. On the return the first one is expected
  // to be filled in.
  await expect(point).toContainText('翠湖超市自提点')
  await point.tap()
  await pageNamed(page, 'OrderConfirmSelectAddress').getByRole('radio').last().tap()
  await expect(point).toContainText('望江家园自提点')
  await checkout.getByRole('tab', { name: '到店自提' }).tap()
  await expect(checkout.getByText('选择自提时间')).toBeVisible()
  await sent.tap()
  // Unlike the first return, this one must keep the shopper's own choice and not fall back to the
  // first point.
  await expect(point).toContainText('望江家园自提点')

  // The shopper taps pickup, and then delivery before the first response has arrived. This response must not change the
  // choice back to pickup.
  await sandbox.planResponse({ path: `${calls}/user/delivery/update`, delay: 1000, times: 2 })
  // Set up before the taps, so it resolves with the first matching response, which is the outdated
  // one for pickup.
  const awaitedResponse = page.waitForResponse(/user\/delivery\/update/)
  await checkout.getByRole('tab', { name: '到店自提' }).tap()
  await sent.tap()
  await awaitedResponse
  // If all is well, the late response changes nothing on the screen, so there is no visible event
  // to wait for.
  await page.waitForTimeout(200) // waits until the response is rendered
  // Reads the attribute once on purpose. A retrying expectation could overlook a short jump to
  // pickup, because the second response would set delivery again a little later.
  expect(await sent.getAttribute('aria-selected')).toBe('true')
})

test('the phone number for pickup in the store stays when the pickup time or the delivery mode changes', async ({
  page,
  sandbox,
}) => {
  const checkout = await openNearbyCheckout(page, sandbox)
  await checkout.getByRole('tab', { name: '到店自提' }).tap()
  await expect(checkout.getByText('选择自提时间')).toBeVisible()

  const update = `${calls}/user/delivery/update`
  // Slows down the reply to the next update, so that the entries below can meet a request that is
  // still unanswered.
  await sandbox.planResponse({ path: update, delay: 2000 })
  await checkout.getByRole('button', { name: '修改提货电话' }).tap()
  await checkout.getByPlaceholder('请输入提货电话').fill('13912345678')
  await checkout.getByText('选择自提时间').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(checkout.getByText('选择自提时间')).toBeHidden()
  // Asks for the requests again on each call, so it returns the newest body at that moment. It
  // throws if no update has been sent yet.
  const lastSentUpdate = async () => (await sandbox.requests(update)).at(-1)!.body
  // The number and the time must be in the same update. If the time were sent without the number,
  // the number could get lost on the server.
  expect(await lastSentUpdate()).toMatchObject({ pickupMobile: '13912345678', estimateDate: expect.any(String) })

  await checkout.getByRole('tab', { name: '物流配送' }).tap()
  await expect(checkout.getByText('提货电话')).toBeHidden()
  await checkout.getByRole('tab', { name: '到店自提' }).tap()
  await expect(checkout.getByText('提货电话')).toBeVisible()
  // The switch back to pickup sends an update of its own, and this one has to repeat the number.
  expect(await lastSentUpdate()).toMatchObject({ pickupMobile: '13912345678' })

  // After the shopper has emptied the field for the phone number, it stays empty, both after a change of the pickup
  // time and after a look at the tab for delivery.
  await checkout.getByRole('button', { name: '修改提货电话' }).tap()
  await checkout.getByPlaceholder('请输入提货电话').fill('')
  // The exact match is needed because the prompt for choosing a time contains the same characters,
  // as do other texts around it.
  await checkout.getByText('自提时间', { exact: true }).tap()
  const hours = page.getByRole('dialog').getByRole('radiogroup', { name: '时间' }).getByRole('radio')
  // Both labels are read while the dialog is open, since its options are gone after confirming.
  // Delivery is later expected to show the earliest and pickup the latest, so the two have to
  // differ for the checks to mean anything.
  const [earliest, latest] = [await hours.first().innerText(), await hours.last().innerText()]
  await hours.last().tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(checkout.getByRole('button', { name: /^自提时间/ })).toContainText(latest)
  // An emptied field must be sent as an empty string. A missing value or the old number would
  // bring the deleted number back.
  expect((await lastSentUpdate()).pickupMobile).toBe('')

  // Delivery has its earliest time. The tab for pickup still has the chosen pickup time.
  for (let round = 1; round <= 2; round++) {
    // The first round leaves the tab in which the choices were made. The second starts from values
    // that were themselves restored, which reveals a loss that shows up just after repeated
    // switching.
    await checkout.getByRole('tab', { name: '物流配送' }).tap()
    await expect(checkout.getByRole('button', { name: /^配送方式/ })).toContainText(earliest)
    await checkout.getByRole('tab', { name: '到店自提' }).tap()
    await expect(checkout.getByRole('button', { name: /^自提时间/ })).toContainText(latest)
    await expect(checkout.getByRole('button', { name: '请输入提货电话' })).toBeVisible()
    expect((await lastSentUpdate()).pickupMobile).toBe('')
  }
})

test('a chosen delivery time is kept while the shopper looks at the pickup in the store', async ({ page, sandbox }) => {
  const checkout = await openNearbyCheckout(page, sandbox)
  const delivery = checkout.getByRole('button', { name: /^配送方式/ })
  await delivery.tap()
  const sheet = page.getByRole('dialog')
  const latest = sheet.getByRole('radiogroup', { name: '时间' }).getByRole('radio').last()
  // Read before the tap and the confirmation, because the option disappears with the sheet.
  const time = await latest.innerText()
  await latest.tap()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await expect(delivery).toContainText(time)
  for (let round = 1; round <= 2; round++) {
    await checkout.getByRole('tab', { name: '到店自提' }).tap()
    // Waits until pickup is really shown. Otherwise the tap back to delivery could come before the
    // first switch has taken effect, and the test would check something else.
    await expect(checkout.getByText('选择自提时间')).toBeVisible()
    await checkout.getByRole('tab', { name: '物流配送' }).tap()
    await expect(delivery).toContainText(time)
  }
})

test('an order that contains a service can’t be placed before the service time is chosen', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, pan, productByName('头皮舒缓护理'))
  const checkout = pageNamed(page, 'OrderConfirm')
  // Recording starts before the tap, since a toast may vanish before an ordinary check finds it.
  const toasts = await recordToasts(page)
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(toasts).toContain('请选择服务时间')
  const time = checkout.getByRole('button', { name: /^服务时间/ })
  // The checkout has to scroll to the row that still needs an entry, not just complain about it.
  await expect(time).toBeInViewport()
  // The refusal must come from the app itself, before any submission is sent.
  expect(await sandbox.requests(`${calls}/submitorder/post`)).toEqual([])

  await time.tap()
  // Confirms the time that the dialog has preselected, which must count as a choice.
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(time).not.toContainText('去选择')
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirmCashier')
})

test('the checkout shows the service’s message for every refusal, and returns to the earlier payment method', async ({
  page,
  sandbox,
}) => {
  const { checkout, rows, sheet } = await openTwoStoreCheckout(page, sandbox)
  const toasts = await recordToasts(page)
  // Plans a refusal for the given call. It must run before the tap that causes the call, or the
  // server's normal reply is used.
  const refuseCall = (call: string, code: string, message: string) =>
    sandbox.planResponse({ path: `${calls}/${call}`, reply: { code, message } })

  await refuseCall('user/payType/update', '130026', '该地区不支持货到付款')
  await rows('支付方式').tap()
  await sheet.getByRole('radio', { name: '货到付款' }).tap()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await expect.poll(toasts).toContain('该地区不支持货到付款')
  // Closes the sheet that stays open after the refusal. `last()` picks one button in case several
  // match.
  await page.getByRole('button', { name: '关闭' }).last().tap()
  await expect(rows('支付方式')).toContainText('在线支付')

  // The server refuses the order since a price has changed, and then also refuses to load the checkout again.
  await refuseCall('submitorder/post', '130213', '商品价格有变化')
  // Both refusals are planned before the single tap, because the app reloads the checkout by
  // itself after the first one. The message of the second refusal has to reach the shopper as
  // well.
  await refuseCall('initorder/post', '130300', '该商品每人限购1件')
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(toasts).toContain('该商品每人限购1件')

  // This refusal comes with another code, and its message must be shown just the same.
  await refuseCall('submitorder/post', '1', '该商品已限购')
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(toasts).toContain('该商品已限购')
})

test('orders for delivery and for pickup can be placed if the service leaves out all optional fields', async ({
  page,
  sandbox,
}) => {
  await page.route(`**${calls}/**`, async (route) => {
    const response = await route.fetch()
    const { data: sentData, ...reply } = await response.json()
    // Replies may come without data, and the deletions below need an object to work on.
    const data = sentData || {}
    // The replies to notes and invoices are emptied altogether, so the app has to manage without
    // any content in them.
    const isUnread = /remark|invoice/.test(route.request().url())
    for (const store of data.children ?? []) delete store.deliveryMode
    delete data.payType
    // The list of goods is dropped at the top only when the stores carry their own lists. Without
    // stores it is the sole place where the goods are named.
    if (data.children) delete data.mpList
    // These two fields stay in the first load and are missing from the later replies, so the app
    // has to keep what it already knows and not overwrite it with nothing.
    if (!route.request().url().includes('initorder'))
      for (const field of ['orderConfig', 'receiveAddress']) delete data[field]
    for (const option of data.deliveryList ?? []) delete option.estimateDateTimeList
    await route.fulfill({ json: { ...reply, data: isUnread ? null : data } })
  })
  const { checkout, rows, sheet } = await openTwoStoreCheckout(page, sandbox)
  await rows('支付方式').tap()
  // The reply no longer names a payment method, so online payment has to be the default in the
  // sheet as well.
  await expect(sheet.getByRole('radio', { name: '在线支付' })).toBeChecked()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await requestInvoice(rows('开具发票').last(), sheet)
  await expect(rows('开具发票')).toHaveText([/本次不开具发票/, /普通发票\s*个人-小满/])
  await checkout.getByPlaceholder('给商家留言').first().fill('放在门口')
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirmCashier')
  // Just the first store got a note, so the empty note of the other store must not cause a
  // request.
  expect(await sandbox.requests(`${calls}/user/remark/update`)).toHaveLength(1)

  // The second order runs in the same page, with the same reduced replies. The locator `checkout`
  // now finds the new checkout, since it is evaluated at each use.
  await openCheckoutOf(
    page,
    nearbyProducts.find(({ skus: [sku] }) => sku.price > 45)!,
  )
  await checkout.getByRole('tab', { name: '到店自提' }).tap()
  // Pickup in the store has a consent box that must be ticked, which the delivery order above
  // didn't need.
  await checkout.getByRole('checkbox', { name: '同意' }).tap()
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(() => sandbox.requests(`${calls}/submitorder/post`)).toHaveLength(2)
})

test('the checkout of a neighbours’ group tells the shopper to delete invalid goods in the cart', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page)
  // The product id in the refusal is the middle part of the cart line passed to the page below, so
  // the refusal concerns exactly the goods being bought.
  const invalidGoodsRefusal = { code: '130211', data: [{ mpId: 1201020401, mpName: '普罗旺斯西红柿' }] }
  // The page loads the checkout as soon as it opens, so the refusal has to be planned before that.
  await sandbox.planResponse({ path: `${calls}/initorder/post`, reply: invalidGoodsRefusal })
  await openPage(page, 'OrderConfirm', {
    businessType: 2,
    hermesSubType: 2902,
    communityGroupHermesId: 2900001,
    cartLines: ['1,1201020401,1'],
  })
  await page.getByRole('button', { name: '删除失效商品' }).tap()
  await expect(page.getByText('请在购物车中删除失效商品')).toBeVisible()
  await expect.poll(() => namesOfOpenPages(page)).not.toContain('OrderConfirm')
})

test('a changed delivery mode and address are shown at once, even if the service confirms them without data', async ({
  page,
  sandbox,
}) => {
  // The pattern covers the shopper's updates and the submission but not the call that loads the
  // checkout, which still returns full data.
  await page.route(/checkout\/(user\/\w+\/update|submitorder)/, async (route) => {
    // The server really carries out each change, and only its reply is thrown away. A later load
    // of the checkout therefore contains the change.
    await route.fetch()
    await route.fulfill({ json: { code: '0' } })
  })
  const { checkout, rows, sheet } = await openTwoStoreCheckout(page, sandbox)
  const sum = checkout.locator('[aria-live]')
  const before = await sum.textContent()
  await rows('配送方式').last().tap()
  await sheet.getByRole('radio', { name: '次日达' }).tap()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await expect(rows('配送方式').last()).toContainText('次日达')
  // The bare confirmation contains no sum, so the app has to find out the new one by other means
  // and must not leave the old one standing.
  await expect(sum).not.toHaveText(before!)
  await checkout.getByText('世纪大道100号12楼').tap()
  await pageNamed(page, 'MyAddress').getByText('天平路320弄6号502室').tap()
  await expect(checkout.getByText('天平路320弄6号502室')).toBeVisible()
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirmCashier')
})

test('the address that a new member adds becomes the delivery address, even if the service confirms it without data', async ({
  page,
  sandbox,
}) => {
  // The address is stored on the server, but the reply has no id or other data for it. The app has
  // to find out by itself which address is the new one.
  await page.route('**/myaddressset/address/add', async (route) => {
    await route.fetch()
    await route.fulfill({ json: { code: '0' } })
  })
  await openApp(page)
  await sandbox.logIn(page)
  await openCheckoutOf(page, pan)
  await page.getByRole('button', { name: '新增收货地址' }).tap()
  await fillAddress(page)
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(pageNamed(page, 'OrderConfirm').getByText('文三路1号')).toBeVisible()
})

// Runs the same scenario with two timings. With 'open', the question is already on the screen when
// the address is saved. With 'on its way', a reply that still says the address is missing arrives
// after the saving.
for (const moment of ['open', 'on its way'])
  test(`the checkout uses an address that is saved while the question for a missing address is ${moment}`, async ({
    page,
    sandbox,
  }) => {
    await openApp(page)
    await sandbox.logIn(page)
    await openCheckoutOf(page, pan)
    const dialog = page.getByRole('dialog').filter({ hasText: '您还没有收货地址' })
    await dialog.getByRole('button', { name: '新增收货地址' }).tap()
    await fillAddress(page)
    // Holds the saving back, so that the shopper can leave the form before it is finished. `save`
    // lets it continue.
    const save = await holdRequests(page, 'address/add')
    await page.getByRole('button', { name: '保存' }).tap()
    // This wait may be set up after the tap, because the response can't arrive while the request
    // is being held.
    const saved = page.waitForResponse(/address\/add/)
    // The order matters: the server answers first, while it still has no address, then the saving
    // is let through, and only then does the outdated answer reach the app. Fetching after
    // `save()` could yield a reply that already contains the address.
    const saveBeforeResponse = async (route: Route) => {
      const response = await route.fetch()
      save()
      await saved
      await page.waitForTimeout(300) // waits until the app knows that the address is saved
      await route.fulfill({ response })
    }
    // Limited to one call, so that a further load of the checkout gets a current reply without
    // delay.
    if (moment === 'on its way') await page.route(/initorder/, saveBeforeResponse, { times: 1 })
    await page.goBack()
    // Lets the saving finish only once the question is visible. In the other case the route
    // handler has done this already.
    if (moment === 'open') await dialog.waitFor().then(save)
    await expect(pageNamed(page, 'OrderConfirm')).toContainText('文三路1号')
    await expect(dialog).toHaveCount(0)
  })

test('an invoice that was chosen after an order was refused is still there when the app has restarted', async ({
  page,
  sandbox,
}) => {
  const { checkout, rows, sheet } = await openTwoStoreCheckout(page, sandbox)
  await sandbox.planResponse({ path: `${calls}/submitorder/post`, reply: { code: '1', message: '系统繁忙' } })
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await requestInvoice(rows('开具发票').first(), sheet)
  await expect(rows('开具发票').first()).toContainText('普通发票')
  // The reload comes after the row has changed. The refused submission before it must not have
  // stopped the app from keeping later choices.
  await page.reload()
  await expect(rows('开具发票')).toHaveText([/普通发票\s*个人-小满/, /本次不开具发票/])
})

test('if invoices are refused when the order is submitted, the checkout removes them and waits for another tap', async ({
  page,
  sandbox,
}) => {
  const { checkout, rows, sheet } = await openTwoStoreCheckout(page, sandbox)
  for (const index of [0, 1]) await requestInvoice(rows('开具发票').nth(index), sheet)
  // After the restart the rows still show both invoices. The submission below is expected to send
  // them again, which is where the planned refusals take effect.
  await page.reload()
  await expect(rows('开具发票')).toHaveText([/普通发票/, /普通发票/])

  const reply = { code: '1', message: '开票服务维护中' }
  // The number is far above what two stores need, so that every attempt to send an invoice here is
  // refused, including repeated ones.
  await sandbox.planResponse({ path: `${calls}/invoice/update`, reply, times: 99 })
  const toasts = await recordToasts(page)
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect(rows('开具发票')).toHaveText([/本次不开具发票/, /本次不开具发票/])
  // Compares the whole recorded text and not a part of it. Two refused invoices must therefore
  // produce the message once, with no other toast beside it.
  expect((await toasts()).trim()).toBe(reply.message)
  expect(await sandbox.requests(`${calls}/submitorder/post`)).toHaveLength(0)
  // The first tap ended with the invoices removed and no order sent. The second tap accepts an
  // order without invoices, so no invoice call is left that could be refused.
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirmCashier')
})

test('the checkout follows edits of its delivery address, and changes to another if it is deleted', async ({
  page,
  sandbox,
}) => {
  const checkout = await openPanCheckout(page, sandbox)
  await checkout.getByText('世纪大道100号12楼').tap()
  const addresses = pageNamed(page, 'MyAddress')
  await addresses.locator('.position-list__right').first().tap()
  await page.getByLabel('详细地址').fill('世纪大道200号')
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(addresses).toContainText('世纪大道200号')
  // Makes the reload after the edit fail, so the checkout goes on showing the old street. That is
  // the state in which the submission is tried.
  await loseRequest(page, 'initorder/post')
  await page.goBack()
  await expect(checkout).toContainText('世纪大道100号12楼')
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  // The attempt to submit has to bring up the edited street instead of placing an order with the
  // old one. Tapping the address then opens the list again.
  await checkout.getByText('世纪大道200号').tap()

  // The event is sent directly to the button because a real tap needs a visible, reachable target,
  // and this one belongs to a row that is swiped open.
  await addresses.getByText('删除', { exact: true }).first().dispatchEvent('click')
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(addresses).not.toContainText('世纪大道200号')
  // Holds the reload, so that the short state without an address can be observed. The deleted
  // address must not be shown in the meantime.
  const respond = await holdRequests(page, 'initorder/post')
  await page.goBack()
  await expect(checkout.locator('.confirm-address')).toHaveText('--') // the address hasn't loaded yet
  respond()
  await expect(checkout).toContainText('天平路320弄6号502室')
})

test('an address still becomes the delivery address if the list of addresses was reloaded before the tap', async ({
  page,
  sandbox,
}) => {
  const checkout = await openPanCheckout(page, sandbox)
  await checkout.getByText('世纪大道100号12楼').tap()
  const another = pageNamed(page, 'MyAddress').getByText('天平路320弄6号502室')
  await expect(another).toBeVisible()
  // The reload wipes out whatever the checkout left in memory to receive the chosen address. The
  // choice has to find its way back without it.
  await page.reload()
  await another.tap()
  await expect(checkout).toContainText('天平路320弄6号502室')
  // The list must have closed and the checkout must be on top once. A second checkout opened on
  // top of the first would show up as another entry here.
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'AboutUs', 'OrderConfirm'])
})

test('the address for a paper invoice doesn’t replace the delivery address, even if the app restarts meanwhile', async ({
  page,
  sandbox,
}) => {
  const checkout = await openPanCheckout(page, sandbox)
  const sheet = page.getByRole('dialog')
  // Used once before the reload and once after it. The sheet has to be opened anew the second
  // time, since it isn't kept open.
  const openPaperInvoice = async () => {
    await checkout.getByRole('button', { name: /^开具发票/ }).tap()
    await sheet.getByText('纸质发票').tap()
  }
  await openPaperInvoice()
  await sheet.getByRole('button', { name: /世纪大道100号12楼/ }).tap()
  const accountant = pageNamed(page, 'MyAddress').getByText('天平路320弄6号502室')
  await accountant.waitFor()
  // Restarts the app in the middle of choosing. It has to remember that this list was opened for
  // the invoice, or the tap would change the delivery address.
  await page.reload()
  await accountant.tap()
  await expect(checkout).toContainText('世纪大道100号12楼')
  await openPaperInvoice()
  await expect(sheet.getByRole('button', { name: /天平路320弄6号502室/ })).toBeVisible()
})

test('the address of a paper invoice follows later edits, even after the invoice was requested', async ({
  page,
  sandbox,
}) => {
  const checkout = await openPanCheckout(page, sandbox)
  const sheet = page.getByRole('dialog')
  const addresses = pageNamed(page, 'MyAddress')
  // Edits the entry that contains the text `from` and then goes one page back, to wherever the
  // list was opened from. It waits for the new text first, so that it doesn't leave before the
  // edit has arrived.
  const correctStreet = async (from: string, to: string) => {
    await addresses.locator('.position-list', { hasText: from }).locator('.position-list__right').tap()
    await page.getByLabel('详细地址').fill(to)
    await page.getByRole('button', { name: '保存' }).tap()
    await expect(addresses).toContainText(to)
    await page.goBack()
  }
  await checkout.getByRole('button', { name: /^开具发票/ }).tap()
  await sheet.getByText('纸质发票').tap()
  await sheet.getByPlaceholder('您的姓名').fill('小满')
  await sheet.getByRole('button', { name: /世纪大道100号12楼/ }).tap()
  await addresses.getByText('天平路320弄6号502室').tap()
  await sheet.getByRole('button', { name: /天平路320弄6号502室/ }).tap()
  // This edit happens before the invoice is requested, so the open sheet has to pick up 503 in
  // place of 502.
  await correctStreet('天平路320弄6号502室', '天平路320弄6号503室')
  await expect(sheet.getByRole('button', { name: /天平路320弄6号503室/ })).toBeVisible()
  await sheet.getByRole('button', { name: '申请开票' }).tap()
  await sheet.getByRole('button', { name: '确认' }).tap()

  await checkout.getByText('世纪大道100号12楼').tap()
  await correctStreet('天平路320弄6号503室', '天平路320弄6号504室')
  // The street was changed to 504 after the invoice had been sent with 503. The submission has to
  // send the invoice again before the order is placed.
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await pageNamed(page, 'OrderConfirmCashier').waitFor()
  const invoiceAddresses = (await sandbox.requests(`${calls}/invoice/update`)).map(
    ({ body }) => body.goodReceiverAddress,
  )
  // Two requests in this order are expected: 503 from the shopper's own request, 504 from the
  // submission. An extra or a missing request fails as well.
  expect(invoiceAddresses).toEqual([expect.stringContaining('503室'), expect.stringContaining('504室')])
})

test('a paper invoice needs another address if the address that was chosen for it is deleted', async ({
  page,
  sandbox,
}) => {
  const checkout = await openPanCheckout(page, sandbox)
  const sheet = page.getByRole('dialog')
  const addresses = pageNamed(page, 'MyAddress')
  // Deletes the entry with the given street, waits until it has left the list and goes back to the
  // page from which the list was opened.
  const deleteAddress = async (street: string) => {
    await addresses.locator('.swipe', { hasText: street }).getByText('删除', { exact: true }).dispatchEvent('click')
    await page.getByRole('button', { name: '确认' }).tap()
    await expect(addresses).not.toContainText(street)
    await page.goBack()
  }
  await checkout.getByRole('button', { name: /^开具发票/ }).tap()
  await sheet.getByText('纸质发票').tap()
  await sheet.getByPlaceholder('您的姓名').fill('小满')
  await sheet.getByRole('button', { name: /世纪大道/ }).tap()
  await addresses.getByText('天平路320弄6号502室').tap()
  await sheet.getByRole('button', { name: /天平路/ }).tap()
  // The entry that contains the left-hand element is the selected one. It has to be the invoice's
  // address here, not the delivery address.
  await expect(addresses.locator('.position-list', { has: page.locator('.position-list__left') })).toContainText(
    '天平路',
  )
  await deleteAddress('天平路320弄6号502室')
  // With its address deleted, the sheet has to ask for one again and must not quietly use the
  // delivery address.
  await sheet.getByRole('button', { name: '请选择收票地址' }).tap()
  await addresses.getByText('文二路391号').tap()
  await sheet.getByRole('button', { name: '申请开票' }).tap()
  await sheet.getByRole('button', { name: '确认' }).tap()

  await checkout.getByText('世纪大道100号12楼').tap()
  await deleteAddress('文二路391号')
  const invoiceRow = checkout.getByRole('button', { name: /^开具发票/ })
  // This time the invoice had already been requested, so the demand for a new address has to
  // appear in the row of the checkout itself.
  await expect(invoiceRow).toContainText('请选择收票地址')
  const toasts = await recordToasts(page)
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(toasts).toContain('请选择收票地址')
  await invoiceRow.tap()
  await sheet.getByRole('button', { name: '请选择收票地址' }).tap()
  await addresses.getByText('世纪大道100号12楼').tap()
  await sheet.getByRole('button', { name: '申请开票' }).tap()
  await sheet.getByRole('button', { name: '确认' }).tap()
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await pageNamed(page, 'OrderConfirmCashier').waitFor()
  const invoiceAddresses = (await sandbox.requests(`${calls}/invoice/update`)).map(
    ({ body }) => body.goodReceiverAddress,
  )
  // One request for each confirmed invoice. Neither the deletion nor the stopped submission may
  // have sent one with a missing address.
  expect(invoiceAddresses).toEqual([expect.stringContaining('文二路'), expect.stringContaining('世纪大道')])
})

test('a checkout of 300 goods renders only those near the screen, and keeps the notes and invoices of the others', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await page.route(`**${calls}/**`, async (route) => {
    const response = await (await route.fetch()).json()
    const { mpList, ...whole } = response.data ?? {}
    // Replies without a list of goods, such as those to updates, are replaced by a plain success,
    // because there is nothing to enlarge in them.
    if (!mpList) return route.fulfill({ json: { code: '0', data: true } })
    // Copies the first real line with a new id and name. Item 0 alone gets type 37, and it is the
    // line for which the checkout later demands a service time.
    const makeOrderLine = (itemId: number) => ({ ...mpList[0], itemId, mpName: `第${itemId}件`, type: itemId ? 1 : 37 })
    // Twenty stores with 15 lines each make 300. The ids run on across the stores: store 19 and
    // index 14 give 15 × 19 + 14 = 299, the last item.
    response.data.children = Array.from({ length: 20 }, (_, storeId) => {
      const lines = Array.from({ length: 15 }, (__, index) => makeOrderLine(15 * storeId + index))
      return { ...whole, storeId, orderId: `order ${storeId}`, mpList: lines }
    })
    response.data.mpList = response.data.children.flatMap((store: typeof whole) => store.mpList)
    await route.fulfill({ json: response })
  })
  await openCheckoutOf(page, pan)

  const checkout = pageNamed(page, 'OrderConfirm')
  const [first, last] = ['第0件', '第299件'].map((name) => checkout.getByText(name, { exact: true }))
  const note = checkout.getByPlaceholder('给商家留言').first()
  await note.fill('放在门口')
  await checkout.getByText('开具发票').first().tap()
  const invoice = page.getByRole('dialog', { name: '开具发票' })
  const title = invoice.getByRole('textbox').first()
  await title.fill('小满')
  // The sheet is closed without requesting the invoice, so the name is a mere draft that exists
  // nowhere but in the app.
  await invoice.getByRole('button', { name: '关闭' }).tap()

  // Scrolling makes further goods render, which can push the end of the page away again. The whole
  // step is repeated until the last item is in view, with a short timeout so that a failed try
  // doesn't take long.
  await expect(async () => {
    await checkout.getByText('商品金额').scrollIntoViewIfNeeded()
    await expect(last).toBeInViewport({ timeout: 500 })
  }).toPass()
  await expect(first).toHaveCount(0)
  // Well under a third of the 300 lines may exist at once. The bound leaves room for goods
  // rendered a little outside the screen.
  expect(await checkout.locator('.checkout-goods').count()).toBeLessThan(100)

  // The shopper hasn't chosen a service time for the first goods, which are no longer rendered. The checkout scrolls
  // back to them.
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await expect(checkout.getByText('服务时间')).toBeInViewport()
  // The field was removed while the page was scrolled down, so its text has to come from the app's
  // state and not from the element.
  await expect(note).toHaveValue('放在门口')
  const noteRequests = await sandbox.requests(`${calls}/user/remark/update`)
  // The note was sent once, for the first store, although its field wasn't on the page when the
  // order was submitted.
  expect(noteRequests.map(({ body }) => [body.orderId, body.note])).toEqual([['order 0', '放在门口']])
  await checkout.getByText('开具发票').first().tap()
  // The draft of the name has to outlive the removal of its store's row too.
  await expect(title).toHaveValue('小满')
})
