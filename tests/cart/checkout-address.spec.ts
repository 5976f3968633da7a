/*
 * Tests which delivery address the checkout uses when addresses are chosen, added, deleted or made
 * the default, and when the shopper's location differs from them. The checkout is mostly opened
 * directly with one product, and the address is then changed in the app's list or, as if by
 * another phone, on the server. Held, delayed and refused replies create the moments in which the
 * checkout, the list and the server disagree. What counts in the end is the address shown, the one
 * sent with the order, or the freight and region derived from it.
 */
import type { Page } from '@playwright/test'
import type { UserAddress } from '@/api/address'
import { productByName, nearbyProducts } from '../../sandbox/world/goods/goods'
import { placeOrder } from '../order/place-order'
import {
  getFromServer,
  drag,
  expect,
  holdRequests,
  logInByPassword,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  postToServer,
  recordToasts,
  test,
} from '../shopper'
import { openCheckoutOf, fillAddress } from './buying'

const calls = '/frontier-trade-web/frontapi/checkout'
/**
 * These streets belong to the sandbox member. The first is the default at login, the second lies
 * in the same city, 上海, and the third in 杭州.
 */
const [old, chosen, far] = ['世纪大道100号12楼', '天平路320弄6号502室', '文二路391号西湖花园3幢1单元201室']

async function deleteInList(page: Page, street: string) {
  const row = pageNamed(page, 'MyAddress').locator('.swipe', { hasText: street })
  // The click is dispatched without the checks that a tap makes, so the row needn't be swiped open
  // first.
  await row.getByText('删除', { exact: true }).dispatchEvent('click')
  await page.getByRole('button', { name: '确认' }).tap()
  // The row disappears before the server has confirmed, so callers can hold the request and still
  // get past this line.
  await expect(row).toHaveCount(0)
}

async function deleteOnOtherPhone(page: Page, street: string) {
  // Works on the server alone. The open app isn't told, so a checkout on screen goes on showing
  // the deleted address.
  const addresses: UserAddress[] = await getFromServer(page, '/crm-web/frontapi/myaddress/address/list')
  const { id } = addresses.find(({ detailAddress }) => detailAddress === street)!
  await postToServer(page, '/crm-web/frontapi/myaddress/address/delete', { id })
}

test('the checkout keeps a newly chosen address, unless the goods aren’t sold there', async ({ page, sandbox }) => {
  const mobile = '13800000000'
  await openApp(page)
  await sandbox.logIn(page, { mobile })
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  const checkout = pageNamed(page, 'OrderConfirm')
  // Plans a refusal for the next change of address. It has to be called before the change that it
  // should meet.
  const refuseAddressUpdate = (reply: object) => sandbox.planResponse({ path: `${calls}/user/address/update`, reply })
  const changeAddress = async (from: string, to: string) => {
    await checkout.getByText(from).tap()
    await pageNamed(page, 'MyAddress').getByText(to).tap()
  }

  // The first three refusals must not undo the shopper's choice. The first one needs no further
  // step, the second asks whether to go on at the changed price, and the third requires a new
  // login before the address is shown.
  await refuseAddressUpdate({ code: '280094', message: '页面停留时间过长，请重新提交订单' })
  await changeAddress(old, chosen)
  await expect(checkout).toContainText(chosen)
  await refuseAddressUpdate({ code: '130213', message: '商品价格有变化' })
  await changeAddress(chosen, old)
  await page.getByRole('button', { name: '继续结算' }).tap()
  await expect(checkout).toContainText(old)
  await refuseAddressUpdate({ code: '770012', message: '请重新登录' })
  await changeAddress(old, chosen)
  await logInByPassword(page, mobile)
  await expect(checkout).toContainText(chosen)

  // The service refuses a change of address, since the goods aren't sold there. The order then goes to the address that
  // was chosen before.
  await refuseAddressUpdate({ code: '130191', data: [{ mpId: 1, mpName: '麦饭石不粘平底锅' }] })
  await changeAddress(chosen, old)
  await page.getByRole('dialog').getByRole('button', { name: '返回' }).tap()
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await pageNamed(page, 'OrderConfirmCashier').waitFor()
  const sent = (await sandbox.requests(`${calls}/initorder/post`)).at(-1)!.body
  // The last address update is the refused one, so the one before it, at(-2), names the address
  // that was accepted. The order must carry that id.
  expect(sent.userAddressId).toBe((await sandbox.requests(`${calls}/user/address/update`)).at(-2)!.body.receiverId)
})

test('a newly added address becomes the order’s delivery address, even if the app restarts while the form is open', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  const checkout = pageNamed(page, 'OrderConfirm')
  const form = pageNamed(page, 'MyAddressSet')
  async function addAddress(street: string) {
    await fillAddress(page, street)
    await form.getByRole('button', { name: '保存' }).tap()
    await expect(form).toHaveCount(0)
  }
  let shownStreet = old
  for (const street of ['文三路1号', '文三路2号']) {
    await checkout.getByText(shownStreet).tap()
    await page.getByRole('button', { name: '新增收货地址' }).tap()
    await form.waitFor()
    // The first round saves the address without a restart. In the second, shownStreet is already
    // the street from the first round, so the app reloads while the form is open.
    if (shownStreet !== old) await page.reload()
    await addAddress(street)
    await expect(checkout).toContainText(street)
    // The list of addresses and the form must both be gone from the open pages, including after
    // the reload, when the app has to restore the way back.
    expect(await namesOfOpenPages(page)).toEqual(['Index', 'AboutUs', 'OrderConfirm'])
    shownStreet = street
  }

  // The checkout also uses a new address if the server confirms it while the map is open above the address form.
  await checkout.getByText(shownStreet).tap()
  await page.getByRole('button', { name: '新增收货地址' }).tap()
  await fillAddress(page, '文三路4号')
  const saved = page.waitForResponse(/myaddressset\/address\/add/)
  // Holding the reply keeps the form waiting until the map lies above it.
  const respond = await holdRequests(page, 'myaddressset/address/add')
  await form.getByRole('button', { name: '保存' }).tap()
  await openPage(page, 'PositionLocation')
  respond()
  // The reply has to arrive before the test goes back. Otherwise the form would be on top again
  // when the address is confirmed, which is the ordinary case.
  await saved
  await page.goBack()
  await expect(checkout).toContainText('文三路4号')

  // The same form also serves an order that was already placed. Here too it is reloaded while
  // open, and the new address has to return to the page that changes the order.
  const { orderCode } = await placeOrder(page, { 手工拉面: 1 })
  await openPage(page, 'MyAddressChange', { from: 1, orderCode })
  await page.getByRole('button', { name: '添加新地址' }).tap()
  await form.waitFor()
  await page.reload()
  await addAddress('文三路3号')
  await page.getByRole('button', { name: '确认修改' }).tap()
  await expect(pageNamed(page, 'MyAddressChange')).toHaveCount(0)
  // Asks the server for the order, since the closed page alone doesn't prove that the change was
  // stored.
  const order = await getFromServer(page, '/oms-api/frontapi/myorder/detail/get', { orderCode, flag: 'fdpimcsr' })
  expect(order.fullGoodReceiverAddress).toContain('文三路3号')
})

test('the freight is that to the chosen address, even if its coordinates are still unknown', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  const openNearbyCheckout = () =>
    openCheckoutOf(
      page,
      nearbyProducts.find(({ skus: [sku] }) => sku.price > 45)!,
    )
  await openNearbyCheckout()
  const checkout = pageNamed(page, 'OrderConfirm')
  const freight = checkout.getByRole('button', { name: /^运费/ })
  // Remembers the freight to the default address. The tests below compare texts, so no amounts
  // need to be known.
  const near = (await freight.textContent())!
  await checkout.getByText(old).tap()
  await pageNamed(page, 'MyAddress').getByText(chosen).tap()
  await expect(freight).not.toHaveText(near)
  // In this test, far is the freight to the chosen address and hides the street of the same name
  // above.
  const far = (await freight.textContent())!

  // The chosen address is now the shopper's location. Removes the location's coordinates, as if the map service hadn't
  // responded yet.
  await page.evaluate(() => {
    const { minCache } = window.$utils
    minCache.set('location', { ...minCache.get('location'), latitude: undefined, longitude: undefined })
  })
  await page.goBack()
  await openNearbyCheckout()
  await expect(checkout).toContainText(chosen)
  // The same freight as before must appear without the coordinates, so it has to come from the
  // address itself.
  await expect(freight).toHaveText(far)
  const distanceButton = checkout.getByRole('button', { name: /^距您/ })
  await checkout.getByRole('tab', { name: '到店自提' }).tap()
  await expect(distanceButton).toBeVisible()

  // Removes the address's id from the location, as if the shopper hadn't chosen the location by an address. The order
  // then goes to the usual address again.
  await page.evaluate(() => {
    const { minCache } = window.$utils
    minCache.set('location', { ...minCache.get('location'), id: undefined, latitude: 31.21, longitude: 121.44 })
  })
  await page.goBack()
  await openNearbyCheckout()
  await expect(checkout).toContainText(old)
  await expect(freight).toHaveText(near)

  // The distance to the store is measured from the shopper's location, not from the delivery address.
  await checkout.getByRole('tab', { name: '到店自提' }).tap()
  await expect(distanceButton).toBeVisible()
  // Looks at the latest request for the store. Values in a query are text, so the coordinates are
  // compared as strings.
  const [{ query }] = (await sandbox.requests('/membra-web/frontapi/store/home/info/get')).slice(-1)
  expect(query).toMatchObject({ latitude: '31.21', longitude: '121.44' })
})

test('if the goods aren’t sold at the delivery address, leaving the checkout restores the place where the shopper shopped before', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  // The member has addresses in 上海 and 杭州 but none in 北京, so the checkout asks whether to create
  // one.
  const place = { cityName: '北京市', regionCode: 110105, latitude: 39.92, longitude: 116.44 }
  // The place is passed as an argument, because the function runs in the browser and can't see the
  // test's variables.
  await page.evaluate((place) => window.$utils.minCache.set('location', place), place)
  const readRegionCode = () => page.evaluate(() => window.$utils.minCache.get('location')!.regionCode)
  for (const button of ['取消', '新增收货地址']) {
    await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
    const dialog = page.getByRole('dialog').filter({ hasText: '是否新建一个收货地址' })
    await dialog.waitFor()
    // Planned just before the dialog is answered, so that it meets the request that follows the
    // answer. Both answers lead to an address where the goods are refused.
    await sandbox.planResponse({
      path: `${calls}/initorder/post`,
      reply: { code: '130191', data: [{ mpId: 1, mpName: '锅' }] },
    })
    await dialog.getByRole('button', { name: button }).tap()
    if (button !== '取消') {
      await fillAddress(page)
      await page.getByRole('button', { name: '保存' }).tap()
    }
    const refusal = page.getByRole('dialog').filter({ hasText: '您购买的商品在当前区域不可售' })
    await refusal.getByRole('button', { name: '返回' }).tap()
    await expect(pageNamed(page, 'OrderConfirm')).toHaveCount(0)
    // Using an address moves the shopper's region to it. Leaving has to bring back 110105, which
    // the second round also relies on.
    expect(await readRegionCode()).toBe(place.regionCode)
  }

  // The region also changes back if the shopper leaves before the checkout has loaded.
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  // With this request held, the checkout can't finish loading. The region has already changed by
  // then, so going back must restore it without waiting for the reply.
  const respond = await holdRequests(page, 'initorder')
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).tap()
  await expect.poll(readRegionCode).not.toBe(place.regionCode)
  await page.goBack()
  await expect.poll(readRegionCode).toBe(place.regionCode)
  respond()
})

test('the checkout begins with the current default address, even while the change is still being saved', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  const addresses = pageNamed(page, 'MyAddress')
  // Goes back after the check, so that the next checkout is opened afresh and has to choose its
  // address again.
  const expectCheckoutAddress = async (address: string) => {
    await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
    await expect(pageNamed(page, 'OrderConfirm')).toContainText(address)
    await page.goBack()
  }
  await expectCheckoutAddress(old)

  await openPage(page, 'MyAddress')
  // Outside a checkout, a tap on an address opens its form and doesn't choose it for an order.
  await addresses.getByText(chosen).tap()
  await page.getByRole('switch', { name: '设置为默认地址' }).tap()
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(addresses).toBeVisible()
  await page.goBack()
  await expectCheckoutAddress(chosen)

  await openPage(page, 'MyAddress')
  const { y } = (await addresses.getByText(old).boundingBox())!
  await drag(page, [300, y], [60, y])
  const row = addresses.locator('.swipe', { hasText: old })
  // The server answers after five seconds, while the list shows the new default at once. The
  // checkout is opened in between and must already use it.
  await sandbox.planResponse({ path: '/crm-web/frontapi/myaddress/address/default/add', delay: 5000 })
  await row.getByRole('button', { name: '设为默认' }).tap()
  await expect(row.getByRole('button', { name: '设为默认' })).toHaveCount(0)
  await page.goBack()
  await expectCheckoutAddress(old)
})

test('without a default address, an order goes to the one in the city where the member shops', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  // Removes the default, which leaves one address in 上海 and one in 杭州.
  await deleteOnOtherPhone(page, old)
  for (const [address, place] of [
    [chosen, { cityName: '上海市', regionCode: 310115, latitude: 31.23, longitude: 121.5 }],
    [far, { cityName: '杭州市', regionCode: 330106, latitude: 30.26, longitude: 120.13 }],
  ] as const) {
    // Each round moves the shopper to the other city and expects the address there, so neither a
    // fixed first entry nor the address used last would pass both.
    await page.evaluate((place) => window.$utils.minCache.set('location', place), place)
    await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
    await expect(pageNamed(page, 'OrderConfirm')).toContainText(address)
    await page.goBack()
  }
})

test('if the delivery address was deleted on another phone, the checkout asks before it uses another in the same city', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  const checkout = pageNamed(page, 'OrderConfirm')
  await checkout.getByText(old).tap()
  await page.getByRole('button', { name: '新增收货地址' }).tap()
  await fillAddress(page)
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(checkout).toContainText('文三路1号')

  await checkout.getByRole('button', { name: /^优惠码/ }).tap()
  await page.getByRole('button', { name: '添加优惠码' }).tap()
  await page.getByPlaceholder('请输入').last().fill('WRONG')
  const response = page.waitForResponse(/mydiscountcode\/bind\/add/)
  await page.getByRole('button', { name: '添加', exact: true }).tap()
  // The sheets are closed only after the server has answered the wrong code, so its reply can't
  // arrive in the middle of the steps below.
  await response
  await page.getByRole('button', { name: '取消' }).tap()
  await page.getByRole('button', { name: '关闭' }).tap()

  await deleteOnOtherPhone(page, '文三路1号')
  // The checkout doesn't know of the deletion yet and learns of it from this submission.
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await page.getByRole('dialog').filter({ hasText: '是否新建一个收货地址' }).getByRole('button', { name: '取消' }).tap()
  // The deleted address was in 杭州. The other one there is used, and not the default in 上海, but
  // only after the shopper has declined to create a new one.
  await expect(checkout).toContainText(far)
})

test('if the chosen address is deleted, this checkout and the next use the default address', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  const checkout = pageNamed(page, 'OrderConfirm')
  const addresses = pageNamed(page, 'MyAddress')
  await checkout.getByText(old).tap()
  await addresses.getByText(far).tap()
  // Opens the list again from the checkout that now uses this address, so the address in use is
  // the one deleted.
  await checkout.getByText(far).tap()
  await deleteInList(page, far)
  await page.goBack()
  await expect(checkout).toContainText(old)
  await page.goBack()
  // A second checkout shows that the choice was forgotten altogether, and not just replaced in the
  // first one.
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  await expect(checkout).toContainText(old)
})

test('a checkout that opens while its address is being deleted changes to the default address', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  const checkout = pageNamed(page, 'OrderConfirm')
  await checkout.getByText(old).tap()
  await pageNamed(page, 'MyAddress').getByText(far).tap()
  await expect(checkout).toContainText(far)
  await page.goBack()
  await openPage(page, 'MyAddress')
  // The address disappears from the list, but the server still has it as long as this request is
  // held.
  const respond = await holdRequests(page, 'address/delete')
  await deleteInList(page, far)
  await page.goBack()
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  // The deletion isn't confirmed yet, so the new checkout may still show the address. After the
  // reply it has to change by itself.
  await expect(checkout).toContainText(far)
  respond()
  await expect(checkout).toContainText(old)
})

// The flag says whether the deletion is confirmed before the order is submitted. If not, the tap
// comes while the deletion is still on its way.
for (const [moment, isDeleted] of [
  ['before another address replaces its deleted one', true],
  ['while its address is being deleted', false],
] as const)
  test(`an order that is submitted ${moment} waits for another tap`, async ({ page, sandbox }) => {
    await openApp(page)
    await sandbox.logIn(page, { hasAddresses: true })
    await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
    const checkout = pageNamed(page, 'OrderConfirm')
    const address = checkout.locator('.confirm-address')
    const submit = () => checkout.getByRole('button', { name: '提交订单' }).tap()
    await checkout.getByText(old).tap()
    await pageNamed(page, 'MyAddress').getByText(chosen).tap()
    await checkout.getByText(chosen).tap()
    // The names follow the order of the paths. Holding the three requests separately lets the test
    // decide which reply comes first.
    const [confirmDeletion, submitOrder, reload] = await Promise.all(
      ['address/delete', 'submitorder', 'initorder'].map((path) => holdRequests(page, path)),
    )
    if (isDeleted) confirmDeletion()
    await deleteInList(page, chosen)
    await page.goBack()
    const toasts = await recordToasts(page)
    // The deletion is confirmed but the checkout's reload is still held, so it has no address to
    // show.
    if (isDeleted) await expect(address).toHaveText('--')
    await submit()
    // In the second case this confirms the deletion after the tap. In the first it was already
    // confirmed above.
    confirmDeletion()
    await expect(address).toHaveText('--')
    submitOrder()
    reload()
    // The order must not go out with an address that the shopper hasn't seen. The default appears
    // instead, and the next tap leads to the payment.
    await expect.poll(toasts).toContain('订单信息有变化，请确认后提交')
    await expect(address).toContainText(old)
    await submit()
    await pageNamed(page, 'OrderConfirmCashier').waitFor()
  })

test('the list of addresses ticks the order’s delivery address, also while it is being sent or if another becomes the default', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page, { hasAddresses: true })
  await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
  const checkout = pageNamed(page, 'OrderConfirm')
  const addresses = pageNamed(page, 'MyAddress')
  // The tick is found by its element on the left of a row, and the locator returns the whole row,
  // so its street can be compared.
  const ticked = addresses.locator('.swipe', { has: page.locator('.position-list__left') })
  await checkout.getByText(old).tap()
  const respond = await holdRequests(page, 'checkout/user/address/update', 1)
  await addresses.getByText(chosen).tap()
  await checkout.getByText(chosen).tap()
  // A list with one pattern demands exactly one ticked row. The choice must be ticked although its
  // request is still held.
  await expect(ticked).toHaveText([new RegExp(chosen)])
  respond()
  await addresses.locator('.swipe', { hasText: far }).getByText('设为默认').dispatchEvent('click')
  await expect(addresses.locator('.swipe', { hasText: far })).toContainText('默认')
  await page.goBack()
  await checkout.getByText(chosen).tap()
  // Another address is now the default, but the tick has to stay with the one that this order
  // uses.
  await expect(ticked).toHaveText([new RegExp(chosen)])
})

// Each entry holds a word for the title and a way to delete the last address. Here the list shows
// it at once, while on another phone it goes unnoticed until the order is submitted.
for (const [where, remove] of [
  [
    'here',
    async (page: Page) => {
      await pageNamed(page, 'OrderConfirm').getByText(old).tap()
      await pageNamed(page, 'MyAddress').getByText('删除', { exact: true }).dispatchEvent('click')
      await page.getByRole('button', { name: '确认' }).tap()
      await expect(pageNamed(page, 'MyAddress')).toContainText('暂无地址信息')
      await page.goBack()
    },
  ],
  [
    'on another phone',
    async (page: Page) => {
      await deleteOnOtherPhone(page, old)
      await page.getByRole('button', { name: '提交订单' }).tap()
    },
  ],
] as const)
  test(`after the only address was deleted ${where}, the checkout says that there is none`, async ({
    page,
    sandbox,
  }) => {
    await openApp(page)
    await sandbox.logIn(page, { hasAddresses: true })
    // Leaves the default as the only address, so that no other can take its place once it is
    // deleted.
    for (const street of [chosen, far]) await deleteOnOtherPhone(page, street)
    await openCheckoutOf(page, productByName('麦饭石不粘平底锅'))
    const address = pageNamed(page, 'OrderConfirm').locator('.confirm-address')
    await expect(address).toContainText(old)
    await remove(page)
    const dialog = page.getByRole('dialog').filter({ hasText: '您还没有收货地址' })
    await dialog.getByRole('button', { name: '取消' }).tap()
    await expect(address).toHaveText('您还没有收货地址，快去添加吧！')
  })
