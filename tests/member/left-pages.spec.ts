/*
 * Leaves pages, logs out or makes a second change while a request is still under way, then checks
 * what the late response does to the app. A typical test holds a request through holdRequests,
 * acts in the app, waits until the request has been sent, goes on to another page, and then calls
 * the returned function to let the response through. Listeners for requests and responses are
 * registered before the step that triggers them, since Playwright reports just what happens after
 * the call. The outcome is read from the open page, from the sandbox's log of requests, or from
 * the data that the server returns afterwards.
 */
import {
  sendAnyRequest,
  expect,
  getFromServer,
  holdRequests,
  logInByPassword,
  newMobileNumber,
  openApp,
  openHome,
  openPage,
  openTab,
  pageNamed,
  postToServer,
  recordToasts,
  test,
  type Sandbox,
} from '../shopper'
import type { Page } from '@playwright/test'
import type { UserAddress } from '@/api/address'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { fillAddress, openCheckoutFromProduct } from '../cart/buying'
import { placeOrder } from '../order/place-order'

/**
 * Has no host, so that holdRequests and the sandbox's log can take the path as it stands.
 * Playwright's URL patterns must match the whole URL, which is why they put ** before it.
 */
const profile = '/crm-web/frontapi/member/info'

/**
 * Logs out through the settings page and waits until that page has gone before logging in again,
 * so that the new login doesn't overlap with the logout.
 */
async function logInAsOtherMember(page: Page, sandbox: Sandbox) {
  await openPage(page, 'UserSetting')
  await page.getByRole('button', { name: '退出登录' }).tap()
  await expect(pageNamed(page, 'UserSetting')).toHaveCount(0)
  await sandbox.logIn(page)
}

test('a profile change that waits for an earlier one isn’t sent after the member has logged out', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  await openPage(page, 'MyAccountSet')
  const profilePage = pageNamed(page, 'MyAccountSet')
  const respond = await holdRequests(page, `${profile}/update`)
  // Registered before the taps, because the first choice sends its request at once and a later
  // listener would miss it.
  const sentRequest = page.waitForRequest(`**${profile}/update`)
  // The choice of 男 is sent and held. The choice of 女 is the change that has to wait, and that
  // must be dropped at the logout.
  for (const sex of ['男', '女']) {
    await profilePage.getByText('性别').tap()
    await page.getByRole('dialog').getByText(sex, { exact: true }).tap()
  }
  await sentRequest
  await logInAsOtherMember(page, sandbox)
  // The listener has to exist before the response is let go, or the response could pass unnoticed
  // and the test would wait in vain.
  const first = page.waitForResponse(`**${profile}/update`)
  respond()
  await first
  await page.waitForTimeout(1000) // enough time for a second request, which would follow the first one
  // The one entry is the held change to 男. A second entry would mean that 女 was sent under the
  // login of the next member.
  expect(await sandbox.requests(`${profile}/update`)).toHaveLength(1)
})

test('a nickname that is still being saved isn’t undone by the next change of the profile', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  await openPage(page, 'MyAccountSet')
  const profilePage = pageNamed(page, 'MyAccountSet')
  // The 1 limits the hold to the nickname's request. A change of 性别 that didn't wait would
  // therefore be answered freely and could be overtaken by the older nickname request.
  const respond = await holdRequests(page, `${profile}/update`, 1)
  const sentRequest = page.waitForRequest(`**${profile}/update`)
  await profilePage.getByRole('button', { name: '昵称' }).tap()
  await page.getByPlaceholder('请输入昵称').fill('山里的小桃')
  await page.getByRole('button', { name: '保存' }).tap()
  await sentRequest
  // The page is closed and opened anew while the nickname is unanswered, so the next change can't
  // rely on what the first page had in its fields.
  await page.goBack()
  await expect(profilePage).toHaveCount(0)

  await openPage(page, 'MyAccountSet')
  await profilePage.getByText('性别').tap()
  await page.getByRole('dialog').getByText('女', { exact: true }).tap()
  await page.waitForTimeout(500) // a second request that didn't wait for the first one would have its response by now
  respond()
  // Polls because the second request may go out only after the first response has been processed,
  // which takes a moment after respond().
  await expect.poll(() => sandbox.requests(`${profile}/update`)).toHaveLength(2)
  // The reload drops what the app holds in memory, so the two values below have to come from what
  // was saved.
  await page.reload()
  await expect(profilePage).toContainText('山里的小桃')
  await expect(profilePage).toContainText('女')
})

test('a new nickname and avatar are shown on all pages while they are being saved, and the old ones again if refused', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openHome(page)
  await openTab(page, 'Mine')
  const mine = pageNamed(page, 'Mine')
  const profilePage = pageNamed(page, 'MyAccountSet')
  // Returns once the profile page has shown the nickname and closed again. It doesn't wait for the
  // response, so callers can look at the page beneath while the request is still open.
  const changeNickname = async (nickname: string) => {
    await openPage(page, 'MyAccountSet')
    await profilePage.getByRole('button', { name: '昵称' }).tap()
    await page.getByPlaceholder('请输入昵称').fill(nickname)
    await page.getByRole('button', { name: '保存' }).tap()
    await expect(profilePage).toContainText(nickname)
    await page.goBack()
    await expect(profilePage).toHaveCount(0)
  }
  const respond = await holdRequests(page, `${profile}/update`, 1)
  await changeNickname('山里的小桃')
  // The request is still held here, so the nickname on this page can't come from a response to the
  // update.
  await expect(mine).toContainText('山里的小桃')
  respond()
  // Waits for the nickname's update to be logged, so that the count of 2 further down can be
  // reached only through the avatar's update.
  await expect.poll(() => sandbox.requests(`${profile}/update`)).toHaveLength(1)

  await openPage(page, 'MyAccountSet')
  // An avatar takes two requests: the upload of the file, and then an update of the profile.
  // Holding the upload keeps the first of them open while the pages are checked.
  const respondToUpload = await holdRequests(page, 'file/string/add', 1)
  const chooser = page.waitForEvent('filechooser')
  await profilePage.getByText('头像').tap()
  // A screenshot serves as the picture, as it is a valid PNG and needs no file on disk.
  const avatar = { name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() }
  await (await chooser).setFiles(avatar)
  // The picture must be in the cropper before 完成 is tapped, because there is nothing to crop until
  // then.
  await pageNamed(page, 'UserAvatarCropper').locator('img').waitFor()
  await page.getByRole('button', { name: '完成' }).tap()
  // A blob: URL refers to data inside the browser, so this matches the chosen picture and not one
  // that was loaded from a server.
  await expect(profilePage.locator('img[src^="blob:"]')).toBeVisible()
  await page.goBack()
  await expect(mine.locator('img[src^="blob:"]')).toBeVisible()
  respondToUpload()
  // Once the upload is answered, the local picture has to give way to another source. The count
  // also drops to 0 on a page in the background, so the page must update without being reopened.
  await expect(mine.locator('img[src^="blob:"]')).toHaveCount(0)
  await expect.poll(() => sandbox.requests(`${profile}/update`)).toHaveLength(2)

  // The refusal is delayed by 1500 ms, so that the new nickname can be seen on both pages before
  // the old one comes back.
  await sandbox.planResponse({ path: `${profile}/update`, reply: { code: '1', message: '昵称不合规' }, delay: 1500 })
  await changeNickname('不合规')
  await expect(mine).toContainText('不合规')
  // This assertion retries until the refusal has arrived and the nickname from the first part of
  // the test is shown again.
  await expect(mine).toContainText('山里的小桃')
})

test('no order is placed if the shopper leaves the checkout while the note is being saved', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutFromProduct(page, exampleProductIds.plain)
  const checkout = pageNamed(page, 'OrderConfirm')
  await checkout.getByPlaceholder('给商家留言').fill('放在门口')
  // Submitting saves the note first and places the order after that. The hold stops the sequence
  // between the two steps, which is when the shopper leaves.
  const respond = await holdRequests(page, 'user/remark/update')
  const request = page.waitForRequest('**/user/remark/update')
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await request
  await page.goBack()
  await expect(checkout).toHaveCount(0)
  const saved = page.waitForResponse('**/user/remark/update')
  respond()
  await saved
  // The saved note could trigger the order a moment later. A further request gives such an order
  // time to reach the log before the log is read.
  await sendAnyRequest(page)
  expect(await sandbox.requests('/frontier-trade-web/frontapi/checkout/submitorder/post')).toEqual([])
})

test('a product page that was left before its price has loaded requests no group purchases', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  const respond = await holdRequests(page, 'pricestock')
  // A regular expression matches a part of the URL, whereas a plain string would have to match the
  // whole of it, including the query.
  const request = page.waitForRequest(/pricestock/)
  await openPage(page, 'ProductDetail', { mpId: exampleProductIds.groupBuying() })
  await request
  // Leaves forwards, by opening another page, and not by going back as in the test before. The
  // product page has to notice this way of leaving, too.
  await openPage(page, 'ContactUs')
  const price = page.waitForResponse(/pricestock/)
  respond()
  await price
  await sendAnyRequest(page)
  await page.waitForTimeout(500) // enough time for the list of groups that the shopper can join, which loads once the price is known
  expect(await sandbox.requests('/hermes-web/frontapi/collage/canjoin/list')).toEqual([])
})

test('after a login to save a favourite, the product page shows the number of goods in the member’s cart', async ({
  page,
  sandbox,
}) => {
  // Opens the product as a guest, without a login beforehand, so that the tap on 收藏 leads to the
  // login page.
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.plain}`)
  const product = pageNamed(page, 'ProductDetail')
  await product.getByText('收藏', { exact: true }).first().tap()
  // Planned after the product page has opened and before the login, so the 7 belongs to the
  // member. It is repeated because the count may be requested more than once, and a single planned
  // reply could be used up by an earlier request.
  await sandbox.planResponse({
    path: '/frontier-trade-web/frontapi/cart/count/get',
    times: 9,
    reply: { code: '0', data: 7 },
  })
  await logInByPassword(page, '13800000000')
  await expect(pageNamed(page, 'UserLogin')).toHaveCount(0)
  // The ^ ties the number to the start of the button's name: "7 购物车" matches, while "17 购物车"
  // doesn't.
  await expect(product.getByRole('button', { name: /^7 购物车/ })).toBeVisible()
})

test('a late response doesn’t log in a shopper who has left the login', async ({ page, sandbox }) => {
  const mobile = newMobileNumber()
  await openApp(page)
  await openPage(page, 'UserLogin')
  await page.getByRole('button', { name: '验证码登录' }).tap()
  await page.getByPlaceholder('请输入您的手机号').fill(mobile)
  await page.getByRole('checkbox').tap()
  await page.getByRole('button', { name: '获取验证码' }).tap()
  // The hold begins after the code has been requested and before it is entered, because filling in
  // the six digits sends the login without a tap on a button.
  const respond = await holdRequests(page, 'login/captchas')
  const request = page.waitForRequest(/login\/captchas/)
  await page.getByLabel('6位验证码').fill(await sandbox.codeFor(mobile))
  await request
  await page.goBack()
  // Going back from the entry of the code opens a dialog first, and the page closes only after the
  // confirmation.
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(pageNamed(page, 'UserVerification')).toHaveCount(0)
  const response = page.waitForResponse(/login\/captchas/)
  respond()
  await response
  await sendAnyRequest(page)
  // Looks for the login token in the app's cache, since the pages could look logged out although a
  // token had been stored.
  expect(await page.evaluate(() => window.$utils.minCache.get('ut'))).toBeUndefined()
})

test('no payment app opens if the shopper leaves the cashier before the response arrives', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { 手工拉面: 1 })
  await page.goto(`/#/order-confirm/cashier?orderCode=${orderCode}`)
  const pay = page.getByRole('button', { name: /^微信支付 ¥/ })
  const cancel = page.getByRole('button', { name: '取消支付' })
  // A first payment is started and cancelled just to load the payment page's code. Without it, the
  // last check could pass merely because that code was still loading.
  await pay.tap()
  await cancel.tap() // by now, the code of the simulated payment page is loaded, so the page would open at once
  // The button of the first payment must be gone, or the same check at the end couldn't tell a new
  // payment page from the old one.
  await expect(cancel).toHaveCount(0)
  // Begins after the first payment, which needs its response, so that the second payment is the
  // one that hangs.
  const respond = await holdRequests(page, 'cashier/pay/add')
  const request = page.waitForRequest(/cashier\/pay\/add/)
  await pay.tap()
  await request
  await page.goBack()
  await page.getByRole('button', { name: '确认离开' }).tap()
  await expect(pageNamed(page, 'OrderConfirmCashier')).toHaveCount(0)
  const response = page.waitForResponse(/cashier\/pay\/add/)
  respond()
  await response
  await sendAnyRequest(page)
  // The cancel button stands for the whole payment page: if it is absent after the late response,
  // no payment was opened.
  await expect(cancel).toHaveCount(0)
})

test('an address whose form was closed while it was being saved still appears in the list', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openApp(page)
  await openPage(page, 'MyAddress')
  const list = pageNamed(page, 'MyAddress')
  await list.locator('.position-list__right').first().tap()
  const form = pageNamed(page, 'MyAddressSet')
  await form.getByLabel('详细地址').fill('世纪大道200号')
  const respond = await holdRequests(page, 'address/update')
  const request = page.waitForRequest(/address\/update/)
  await form.getByRole('button', { name: '保存' }).tap()
  await request
  await page.goBack()
  // The form has to be gone before the response is let go. The list must then show the new street
  // without any help from the form.
  await expect(form).toHaveCount(0)
  respond()
  await expect(list).toContainText('世纪大道200号')
})

test('an address that is refused twice is as before in a list that can’t be reloaded, and its form has both changes', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openApp(page)
  await openPage(page, 'MyAddress')
  const row = pageNamed(page, 'MyAddress').locator('.position-list').first()
  await expect(row).toContainText('世纪大道100号')
  // Blocks the list from here on, after its first load has filled the row. When the updates are
  // refused, the old address can't be fetched and has to come from what the app remembers.
  await page.route(/myaddress\/address\/list/, (route) => route.abort())
  const update = '/crm-web/frontapi/myaddressset/address/update'
  // Refuses two updates, one for each of the fields that are changed below.
  await sandbox.planResponse({ path: update, times: 2, reply: { code: '1', message: '系统繁忙' } })
  const respond = await holdRequests(page, update)
  const form = pageNamed(page, 'MyAddressSet')
  // One field is changed per visit. After the first, the row reads 王小明 with 世纪大道100号, and after
  // the second, 王小明 with 世纪大道200号. The two refusals must lead back past both steps.
  const changes = { 收货人: '王小明', 详细地址: '世纪大道200号' }
  for (const [field, text] of Object.entries(changes)) {
    await row.locator('.position-list__right').tap()
    await form.getByLabel(field).fill(text)
    await form.getByRole('button', { name: '保存' }).tap()
    await page.goBack()
    await expect(form).toHaveCount(0)
    // The updates are still held, so the row shows the change before the server has accepted it.
    await expect(row).toContainText(text)
  }
  respond()
  await expect(row).toContainText('世纪大道100号')
  // Undoing just the second change would restore the street but leave 王小明 in the row, so the name
  // is checked as well.
  await expect(row).not.toContainText('王小明')
  await row.locator('.position-list__right').tap()
  // The list shows what is saved, but the form keeps what the shopper entered, so that neither
  // change has to be typed again.
  for (const [field, text] of Object.entries(changes)) await expect(form.getByLabel(field)).toHaveValue(text)
})

// Three states of the reopened form when the first response arrives: visible with an unsaved name,
// covered by another page, or already submitted for the second time.
for (const place of ['on screen', 'beneath the map', 'saved again at once'])
  test(`a mobile number that is still being saved stays in the reopened address form, ${place}`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { hasAddresses: true })
    await openApp(page)
    await openPage(page, 'MyAddress')
    const edit = pageNamed(page, 'MyAddress').locator('.position-list__right').first()
    const form = pageNamed(page, 'MyAddressSet')
    // Locators are looked up anew whenever they are used, so these also work for the form that is
    // opened later.
    const [name, mobile] = [form.getByLabel('收货人'), form.getByLabel('手机号')]
    const save = form.getByRole('button', { name: '保存' })
    await edit.tap()
    await mobile.fill('13912345678')
    // Holds the first save alone. The second one has to wait because of the app's own ordering,
    // and not because the test stops it.
    const respond = await holdRequests(page, 'address/update', 1)
    const request = page.waitForRequest(/address\/update/)
    await save.tap()
    await request
    await page.goBack()
    await expect(form).toHaveCount(0)

    await edit.tap()
    // The number isn't confirmed yet, so a form that was filled from the server's old data would
    // fail here.
    await expect(mobile).toHaveValue('13912345678')
    // This name is not saved yet. Refreshing the form when the first response arrives must not
    // overwrite it.
    await name.fill('王小明')
    if (place === 'beneath the map') await openPage(page, 'PositionLocation')
    if (place === 'saved again at once') await save.tap()
    const saved = page.waitForResponse(/address\/update/)
    respond()
    await saved
    // In the third case, the second save has been tapped already, and the form may be closing, so
    // there are no fields left to check.
    if (place !== 'saved again at once') {
      if (place === 'beneath the map') await page.goBack()
      await expect(mobile).toHaveValue('13912345678')
      await expect(name).toHaveValue('王小明')
      await save.tap()
    }
    // No step back here: a successful save closes the form by itself.
    await expect(form).toHaveCount(0)
    // Opens the form once more, because the second save could have sent the name together with an
    // outdated number.
    await edit.tap()
    await expect(name).toHaveValue('王小明')
    await expect(mobile).toHaveValue('13912345678')
  })

test('an invoice title whose form was closed while it was being saved still appears in the list', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  await openPage(page, 'MyInvoiceTitle')
  const list = pageNamed(page, 'MyInvoiceTitle')
  const form = pageNamed(page, 'MyInvoiceEdit')
  await list.getByRole('button', { name: '新增发票抬头' }).tap()
  await form.getByLabel('个人姓名').fill('王小明')
  const respond = await holdRequests(page, 'invoicetitle/info/add')
  const request = page.waitForRequest(/invoicetitle\/info\/add/)
  await form.getByRole('button', { name: '保存' }).tap()
  await request
  await page.goBack()
  // A new title isn't listed before the server has answered, unlike the edited titles and
  // addresses in other tests, which change in the list at once.
  await expect(list).toContainText('暂无发票抬头')
  respond()
  await expect(list).toContainText('王小明')
})

// Covers both orders of the two requests. The path is the request that is held, and the other one
// follows while it is open.
for (const { when, path } of [
  { when: 'is still being saved', path: 'address/update' },
  { when: 'begins while the new default is being saved', path: 'default/add' },
])
  test(`a new default address stays the default, although a correction of the earlier one ${when}`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { hasAddresses: true })
    await openApp(page)
    await openPage(page, 'MyAddress')
    const rows = pageNamed(page, 'MyAddress').locator('.swipe')
    // The exact match is needed because 设为默认, the button of the other rows, also contains 默认.
    const defaultRow = rows.filter({ has: page.getByText('默认', { exact: true }) })
    await expect(defaultRow).toContainText('世纪大道100号')
    const form = pageNamed(page, 'MyAddressSet')
    const openForm = () => rows.filter({ hasText: '世纪大道100号' }).locator('.position-list__right').tap()
    // Dispatches the event directly, as a tap would require the button to be visible and within
    // view, which a button in a swipe row needn't be.
    const makeOtherDefault = () => rows.getByText('设为默认').first().dispatchEvent('click')
    async function correct() {
      await form.getByLabel('收货人').fill('王小明')
      await form.getByRole('button', { name: '保存' }).tap()
    }

    const respond = await holdRequests(page, path, 1)
    const request = page.waitForRequest(`**/${path}`)
    const response = page.waitForResponse(`**/${path}`)
    if (path === 'address/update') {
      await openForm()
      await correct()
      await request
      await page.goBack()
      await makeOtherDefault()
    } else {
      await makeOtherDefault()
      // The form is opened between the request for the new default and its response, and saved
      // after the response. It was therefore filled when the change wasn't confirmed, and must not
      // send the earlier default back.
      await request
      await openForm()
      await expect(form.getByLabel('收货人')).toBeVisible()
    }
    await page.waitForTimeout(500) // a second request that didn't wait for the first one would have its response by now
    respond()
    await response
    if (path === 'default/add') await correct()
    await expect(rows.filter({ hasText: '王小明' })).toHaveCount(1)
    await expect(defaultRow).not.toContainText('世纪大道100号')
    // The rows could be right on screen while the server has the old default, so the check is
    // repeated with newly loaded data.
    await page.reload()
    await expect(defaultRow).not.toContainText('世纪大道100号')
  })

test('while its list and its latest version load slowly, an address can be corrected twice', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openApp(page)
  await openPage(page, 'MyAddress')
  const edit = pageNamed(page, 'MyAddress').locator('.position-list__right').first()
  // The first list has to load before the hold begins, or there would be no row to edit.
  await edit.waitFor()
  // The function that would let the responses go is dropped, so both corrections have to work
  // without a reloaded list or address.
  await holdRequests(page, /myaddress\/address\/(list|get)/)
  const form = pageNamed(page, 'MyAddressSet')
  // The second round changes just 收货人. If its form started from the list as first loaded, it would
  // send the old mobile number and undo the first round.
  for (const [field, text] of [
    ['手机号', '13912345678'],
    ['收货人', '王小明'],
  ]) {
    await edit.tap()
    await form.getByLabel(field).fill(text)
    await form.getByRole('button', { name: '保存' }).tap()
    await expect(form).toHaveCount(0)
  }
  const [address] = await getFromServer(page, '/crm-web/frontapi/myaddress/address/list')
  expect(address).toMatchObject({ mobile: '13912345678', userName: '王小明' })
})

test('an address that is being saved twice is no longer the default if another one is chosen after that', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openApp(page)
  await openPage(page, 'MyAddress')
  const rowOf = (street: string) => pageNamed(page, 'MyAddress').locator('.swipe', { hasText: street })
  const form = pageNamed(page, 'MyAddressSet')
  const respond = await holdRequests(page, 'address/update', 1)
  const request = page.waitForRequest('**/address/update')
  // The first round changes the label and the second makes the address the default, so two saves
  // of the same address are pending when another default is chosen.
  for (const field of [
    form.getByRole('radio', { name: '公司' }),
    page.getByRole('switch', { name: '设置为默认地址' }),
  ]) {
    await rowOf('文二路391号').locator('.position-list__right').tap()
    await field.tap()
    await form.getByRole('button', { name: '保存' }).tap()
    // In the second round, this promise is already fulfilled and doesn't wait, because the second
    // save is still queued behind the first.
    await request
    await page.goBack()
    await expect(form).toHaveCount(0)
  }
  await rowOf('天平路320弄').getByText('设为默认').dispatchEvent('click')
  // Waits for the last of the three changes, not for the updates, so that the addresses are read
  // after the final default was set.
  const response = page.waitForResponse('**/default/add')
  respond()
  await response
  const addresses: UserAddress[] = await getFromServer(page, '/crm-web/frontapi/myaddress/address/list')
  // Comparing with an array of one element also checks the length, so a second default address
  // would fail the test.
  expect(addresses.filter(({ isDefault }) => isDefault)).toMatchObject([
    { detailAddress: expect.stringContaining('天平路320弄') },
  ])
})

test('an invoice title that is deleted while its new name is being saved stays deleted', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  const titles = '/membra-web/frontapi/myinvoicetitle'
  const title = { invoiceType: 1, invoiceTitleType: 1, invoiceTitleContent: '王小名' }
  // Creates the title directly on the server, before the list is opened, so that the list already
  // contains it.
  await postToServer(page, `${titles}/info/add`, title)
  await openPage(page, 'MyInvoiceTitle')
  const list = pageNamed(page, 'MyInvoiceTitle')
  const form = pageNamed(page, 'MyInvoiceEdit')
  const respond = await holdRequests(page, `${titles}/info/update`)
  const request = page.waitForRequest(`**${titles}/info/update`)
  // Starts recording before the deletion, since a toast can vanish before the test gets to look
  // for it.
  const toasts = await recordToasts(page)
  await list.getByRole('button', { name: '修改王小名' }).tap()
  await form.getByLabel('个人姓名').fill('王小明')
  await form.getByRole('button', { name: '保存' }).tap()
  await request
  await page.goBack()
  // The button already carries the new name although the update is unanswered, so the deletion
  // starts from a title whose save is pending.
  await list.getByRole('button', { name: '修改王小明' }).tap()
  await form.getByRole('button', { name: '删除' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await page.waitForTimeout(500) // a deletion that didn't wait for the new name would have its response by now
  respond()
  await expect(form).toHaveCount(0)
  await expect(list).toContainText('暂无发票抬头')
  // The list would look right even if the deletion had caused an error message, so the recorded
  // toasts are checked too.
  expect(await toasts()).not.toContain('不存在')
})

test('a size profile that is made the default while its new name is being saved keeps the name', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  await postToServer(page, '/crm-web/frontapi/mysize/size/add', { appellation: '小满', height: 163, weight: 50 })
  await openPage(page, 'MySize')
  const row = pageNamed(page, 'MySize').locator('.swipe')
  await row.getByText('小满').tap()
  const form = pageNamed(page, 'MySizeSet')
  await form.getByPlaceholder('请输入您的称呼').fill('小雪')
  // Holds the renaming alone, so that a request for the default that didn't wait would overtake
  // it.
  const respond = await holdRequests(page, 'size/update', 1)
  const request = page.waitForRequest('**/size/update')
  await form.getByRole('button', { name: '保存' }).tap()
  await request
  await page.goBack()
  await expect(form).toHaveCount(0)
  await row.getByText('设为默认').dispatchEvent('click')
  await page.waitForTimeout(500) // a second request that didn't wait for the first one would have its response by now
  respond()
  await expect(row).toContainText('小雪')
  // The label changes from 设为默认 to 取消默认 once the row is the default, so this and the line above
  // check both changes together.
  await expect(row).toContainText('取消默认')
  // The row can show both changes before the server has them, so the server is polled. The single
  // expected element also rules out a duplicate.
  await expect
    .poll(() => getFromServer(page, '/crm-web/frontapi/mysize/size/list', { page: 0, limit: 100 }))
    .toMatchObject([{ appellation: '小雪', isDefault: 1 }])
})

/**
 * New addresses and new pickup persons are both sent to address/add, but they are read from two
 * lists beneath this path.
 */
const addresses = '/crm-web/frontapi/myaddress/address'
const enterPerson = async (page: Page) => {
  await page.getByPlaceholder('请输入收货人姓名').fill('王小明')
  await page.getByPlaceholder('请输入提货人手机号').fill('13812340001')
}
const enterSize = async (page: Page) => {
  await page.getByPlaceholder('请输入您的称呼').fill('小满')
  await page.getByRole('button', { name: '性别: 请选择' }).tap()
  await page.getByRole('dialog').getByText('女', { exact: true }).tap()
  await page.getByText('鞋码').tap()
  // A key press moves a slider without a drag. The exact measures don't matter, as the test counts
  // the saved entries.
  for (const measure of ['身高', '体重']) await page.getByRole('slider', { name: measure }).press('ArrowRight')
  await page.getByRole('button', { name: '确定' }).tap()
}
// Here, as const keeps the page names as literal types, where they would otherwise widen to
// string.
for (const { what, form, enter, path, list } of [
  { what: 'address', form: 'MyAddressSet', enter: fillAddress, path: 'address/add', list: `${addresses}/list` },
  {
    what: 'pickup person',
    form: 'MyConsigneeSet',
    enter: enterPerson,
    path: 'address/add',
    list: `${addresses}/extract/list`,
  },
  { what: 'size', form: 'MySizeSet', enter: enterSize, path: 'size/add', list: '/crm-web/frontapi/mysize/size/list' },
] as const)
  test(`a new ${what} that is entered again while it is being saved is saved once`, async ({ page, sandbox }) => {
    // Logs in without asking for addresses, so that the list holds nothing but what this test
    // enters.
    await sandbox.logIn(page)
    await openApp(page)
    const respond = await holdRequests(page, path)
    async function enterAndSave() {
      await openPage(page, form)
      await enter(page)
      await pageNamed(page, form).getByRole('button', { name: '保存' }).tap()
    }
    const request = page.waitForRequest(`**/${path}`)
    await enterAndSave()
    await request
    await page.goBack()
    await expect(pageNamed(page, form)).toHaveCount(0)
    // Enters the same data in a new form while the first request is open. The app has to recognise
    // it as the same entry, because the first form and its state are gone.
    await enterAndSave()
    await page.waitForTimeout(500) // enough time for a second request to begin waiting for the first one
    respond()
    // The second form closes by itself, so the shopper sees a normal save although no second entry
    // was made.
    await expect(pageNamed(page, form)).toHaveCount(0)
    // A length of 2 would mean that both forms created an entry, and 0 that the first one was
    // lost.
    expect(await getFromServer(page, list, { page: 0, limit: 100 })).toHaveLength(1)
  })

for (const place of ['the list', 'its reopened form'])
  test(`an address that is deleted in its form, and before the response in ${place}, too, is deleted without an error`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { hasAddresses: true })
    await openApp(page)
    await openPage(page, 'MyAddress')
    const row = pageNamed(page, 'MyAddress').locator('.swipe', { hasText: '世纪大道100号' })
    const form = pageNamed(page, 'MyAddressSet')
    const confirmDeletion = () => page.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
    async function deleteInForm() {
      await row.locator('.position-list__right').tap()
      await form.getByRole('button', { name: '删除' }).tap()
      await confirmDeletion()
    }
    const respond = await holdRequests(page, 'address/delete')
    const request = page.waitForRequest('**/address/delete')
    const toasts = await recordToasts(page)
    await deleteInForm()
    await request
    // The busy button shows that the first deletion is still under way when the form is left.
    await expect(form.locator('[aria-busy]')).toHaveText('删除')
    await page.goBack()
    await expect(form).toHaveCount(0)
    // Deletes the address again while the first deletion is open, either with the row's own button
    // or through the form, which must still open for it.
    if (place === 'the list') {
      await row.getByText('删除', { exact: true }).dispatchEvent('click')
      await confirmDeletion()
    } else await deleteInForm()
    // Gives the second deletion time to start. It then waits for the response to the first one.
    await page.waitForTimeout(500)
    respond()
    await expect(form).toHaveCount(0)
    await expect(row).toHaveCount(0)
    // The recorder returns text, and an empty one means that no toast appeared. The second
    // deletion finds nothing left to delete and mustn't report that.
    expect(await toasts()).toBe('')
  })

test('while addresses are saved slowly, the shopper’s place becomes the default address that was chosen last', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openApp(page)
  await openPage(page, 'MyAddress')
  const rowOf = (street: string) => pageNamed(page, 'MyAddress').locator('.swipe', { hasText: street })
  // Reads the place from the app's cache, because it is kept there separately from the list's
  // marking of the default.
  const placeOf = () => page.evaluate(() => window.$utils.minCache.get('location')!.detailAddress)
  const form = pageNamed(page, 'MyAddressSet')
  async function save(street: string, isDefault: boolean) {
    await rowOf(street).locator('.position-list__right').tap()
    if (isDefault) await page.getByRole('switch', { name: '设置为默认地址' }).tap()
    await form.getByRole('button', { name: '保存' }).tap()
  }
  // Returns while the save is unanswered and hands over the function that lets the response go, so
  // the caller decides what happens before it. The hold covers one request, so later saves aren't
  // stopped.
  async function saveSlowly(street: string, isDefault: boolean) {
    const respond = await holdRequests(page, 'address/update', 1)
    const request = page.waitForRequest('**/address/update')
    await save(street, isDefault)
    await request
    await page.goBack()
    await expect(form).toHaveCount(0)
    return respond
  }

  // First order: 文二路391号 is being saved as the default when 天平路320弄 is chosen. The late response
  // for the former must not move the place back to it.
  const respondToDefault = await saveSlowly('文二路391号', true)
  await rowOf('天平路320弄').getByText('设为默认').dispatchEvent('click')
  const saved = page.waitForResponse('**/default/add')
  respondToDefault()
  await saved
  await expect(rowOf('天平路320弄')).toContainText('默认')
  expect(await placeOf()).toContain('天平路320弄')

  // Second order: the current default, 天平路320弄, is saved without a change while 文二路391号 becomes
  // the default. The late response belongs to the old place and must not win.
  const respondToOldPlace = await saveSlowly('天平路320弄', false)
  // The first part took the default away from this address, so one tap on the switch turns it on
  // again.
  await save('文二路391号', true)
  respondToOldPlace()
  await expect(form).toHaveCount(0)
  await expect.poll(placeOf).toContain('文二路391号')
})

test('the back key leaves the page while unlinking an account hangs', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openApp(page)
  // A delay of 30 seconds keeps the response away while the test goes back, so the mask can't
  // disappear because of an answer.
  await sandbox.planResponse({
    path: '/fintra-web/frontapi/receiptchannel/delete',
    delay: 30_000,
    reply: { code: '1' },
  })
  await openPage(page, 'MyDistributionChannel')
  await page.getByRole('button', { name: '管理' }).last().tap()
  await page.getByRole('button', { name: '解除绑定' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  const mask = page.getByText('加载中...')
  await expect(mask).toBeVisible()
  await page.goBack()
  await expect(pageNamed(page, 'MyDistributionChannel')).toHaveCount(0)
  // The mask has to go together with its page, or it would keep covering the page beneath until
  // the response came.
  await expect(mask).toBeHidden()
})
