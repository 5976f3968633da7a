/*
 * Follows a pickup station and a pickup person from their choice through the checkout, the cart,
 * the map and the member's own list of stations. Most of the preparation goes straight to the
 * server after the log-in and the opening of the app: stations are set, goods are put into the
 * cart, and the last station set is the current one. Routes then hold back, lose or rewrite
 * responses, so that a page has to show the right station whatever comes late, fails or lacks
 * data. Several stories also compare the open pages, since a finished choice must lead back to the
 * page that asked for it.
 */
import type { Page, Route } from '@playwright/test'
import {
  drag,
  expect,
  holdRequests,
  loseResponse,
  loseRequest,
  recordToasts,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  postToServer,
  test,
  topPageName,
} from '../shopper'

/**
 * Used in two ways: to look up recorded requests and, with `**` in front, as a pattern for a
 * route.
 */
const search = '/search/frontapi/selfStation/list'

/**
 * Maps the id of an activity to the goods to take from it: `{ 2900001: 1201020401 }` adds one
 * piece of 1201020401 for activity 2900001. An object can hold an activity once, so there is one
 * kind of goods for each.
 */
async function putIntoCart(page: Page, goods: Record<number, number>) {
  for (const refId in goods) {
    // The keys of an object are strings, even if they were written as numbers, hence the
    // conversion.
    const line = { businessType: 2, refId: Number(refId), addAddress: { regionCode: 310115 } }
    const detail = { storeMpId: goods[refId], num: 1 }
    await postToServer(page, '/frontier-trade-web/frontapi/cart/add/update', { ...line, detail })
  }
}

async function addPickupPerson(page: Page, name: string) {
  const person = pageNamed(page, 'MyConsigneeSet')
  await openPage(page, 'MyConsigneeSet')
  await person.getByPlaceholder('请输入收货人姓名').fill(name)
  await person.getByPlaceholder('请输入提货人手机号').fill('13912345678')
  await person.getByRole('button', { name: '保存' }).tap()
  // The form closes by itself once the person is saved. Waiting for that keeps the next step from
  // overtaking the request.
  await expect(person).toHaveCount(0)
}

test('a pickup station that is chosen in the checkout appears on all pages of the neighbours’ groups', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  const [vegetables, eggs] = [2900001, 2900003]
  // Two activities are in the cart, but only the eggs will be ordered. The tomatoes show later
  // that the rest of the cart stays as it was.
  await putIntoCart(page, { [vegetables]: 1201020401, [eggs]: 1202020201 })
  await openPage(page, 'CommunityGrouponCart')
  const cart = pageNamed(page, 'CommunityGrouponCart')
  const checkout = pageNamed(page, 'OrderConfirm')
  const choice = pageNamed(page, 'MyStationChoose')

  // Removes the pickup station from the response, as from a service that doesn't choose one by itself.
  await page.route(/checkout\/initorder/, async (route) => {
    const responseBody = await (await route.fetch()).json()
    delete responseBody.data.deliveryMode.pickupAddress
    await route.fulfill({ json: responseBody })
  })
  // Each activity has its own section with its own button for the checkout, so the buttons are
  // looked up within the section of the eggs.
  const part = cart.locator('section').filter({ has: page.getByRole('checkbox', { name: '农家土鸡蛋' }) })
  await part.getByRole('checkbox', { name: '农家散养土鸡蛋' }).tap()
  // The goods are ticked at first. Waiting for 0 makes sure that the first tap has taken effect
  // before the second one sets the tick again.
  await part.getByRole('button', { name: '去结算(0)' }).waitFor()
  await part.getByRole('checkbox', { name: '农家散养土鸡蛋' }).tap()
  await part.getByRole('button', { name: '去结算(1)' }).tap()
  await expect(checkout.getByText('农家散养土鸡蛋')).toBeVisible()
  await expect(checkout.getByText('普罗旺斯西红柿')).toBeHidden()
  await checkout.getByText('请选择自提点').tap()
  await page.getByRole('button', { name: '选择其他自提点' }).tap()
  await choice.getByText('自提点', { exact: true }).first().tap()
  await choice.getByPlaceholder('请输入自提点名称').fill('望江家园')
  await choice.getByPlaceholder('请输入自提点名称').press('Enter')
  // The end of the list appears when the search is done, so the tap below hits a result of this
  // search.
  await expect(choice.getByText('没有更多了')).toBeVisible()
  await choice.getByText('望江家园自提点').tap()
  // Two troubles lie on the same path, a lost response and a lost request. The choice has to get
  // over both of them before the checkout can show the station.
  await loseResponse(page, '/mystation/station/update')
  await loseRequest(page, '/mystation/station/update')
  await choice.getByRole('button', { name: '确定', exact: true }).tap()

  await expect(checkout.getByText('望江家园自提点')).toBeVisible()
  // A search without the activity's id would give undefined here. The id has to be passed on
  // through two pages, from the checkout to the choice.
  expect((await sandbox.requests(search)).map(({ body }) => body.hermesId)).not.toContain(undefined)
  // Both station pages are gone, so the step back below leads from the checkout to the cart and
  // not to the choice.
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'AboutUs', 'CommunityGrouponCart', 'OrderConfirm'])
  await page.goBack()
  await expect(cart.getByRole('button', { name: '自提点' })).toHaveText('陆家嘴环路378号')
  // The tomatoes weren't in the checkout, and their tick has to survive the change of the station.
  await expect(cart.getByRole('checkbox', { name: '普罗旺斯西红柿' })).toBeChecked()
  await cart.getByRole('button', { name: '精选' }).tap()
  const list = pageNamed(page, 'CommunityGrouponList')
  await expect(list.getByText('自提点：陆家嘴环路378号')).toBeVisible()
  await list.getByRole('button', { name: '我的', exact: true }).tap()
  await expect(pageNamed(page, 'CommunityGrouponMine').getByText('望江家园自提点')).toBeVisible()
})

test('a pickup station that the checkout has refused can be chosen again', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  // The order matters: 7102 is set first and becomes an earlier station when 7101 replaces it as
  // the current one.
  for (const selfStationId of [7102, 7101])
    await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId })
  await putIntoCart(page, { 2900001: 1201020401 })
  const purchase = { businessType: 2, hermesSubType: 2901, communityGroupHermesId: 2900001 }
  const notSold = { code: '130191', data: [{ mpId: 1201020401, mpName: '普罗旺斯西红柿' }] }
  // Planned for one request, so the checkout fails when it opens and works once a station has been
  // chosen.
  await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/checkout/initorder/post', reply: notSold })
  await openPage(page, 'OrderConfirm', purchase)
  const checkout = pageNamed(page, 'OrderConfirm')
  const stations = pageNamed(page, 'MyStation')
  await page.getByRole('button', { name: '更换自提点' }).tap()
  // This is the station that is current already. Even so, the tap must bring the checkout back to
  // life, not be passed over as no change.
  await stations.getByText('万和公寓自提点').tap()
  await checkout.getByText('万和公寓自提点').waitFor()
  const refusal = { code: '1', message: '该自提点正在盘点，请稍后再试' }
  // Refuses the change in the checkout, which is a request of its own beside the one that sets the
  // member's station. The two can therefore disagree after this.
  await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/checkout/user/delivery/update', reply: refusal })
  await checkout.getByText('万和公寓自提点').tap()
  await stations.getByText('望江家园自提点').tap()
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  await expect(page.getByText(refusal.message)).toBeVisible()

  await checkout.getByText('万和公寓自提点').tap()
  // The same station again. The checkout still has the other one, so the tap has to send a new
  // request although the member's station may have changed in the first attempt.
  await stations.getByText('望江家园自提点').tap()
  await expect(checkout.getByText('望江家园自提点')).toBeVisible()
})

test('the chosen pickup station and pickup person stay after a reload of the checkout', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  for (const selfStationId of [7102, 7101])
    await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId })
  // One after the other, since both use the same form. The person added last is the one that the
  // checkout shows at first.
  for (const name of ['李雷', '韩梅']) await addPickupPerson(page, name)
  await putIntoCart(page, { 2900001: 1201020401 })
  // The page is opened with station 7101 in its query. After the reload, the later choice has to
  // win over this value.
  const purchase = { businessType: 2, hermesSubType: 2901, communityGroupHermesId: 2900001, selfStationId: 7101 }
  await openPage(page, 'OrderConfirm', purchase)
  const checkout = pageNamed(page, 'OrderConfirm')
  // Removes the data from the response, as from a service that only confirms the change.
  await page.route(/checkout\/user\/\w+\/update/, async (route) => {
    await route.fetch()
    await route.fulfill({ json: { code: '0' } })
  })
  await checkout.getByText('韩梅').tap()
  await pageNamed(page, 'MyConsignee').getByText('李雷').tap()
  await checkout.getByText('万和公寓自提点').tap()
  await pageNamed(page, 'MyStation').getByText('望江家园自提点').tap()
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  await expect(checkout.getByText('望江家园自提点')).toBeVisible()
  // Everything that the page kept in memory is lost here, so what appears afterwards was stored or
  // came from the server.
  await page.reload()
  await expect(checkout.getByText('望江家园自提点')).toBeVisible()
  await expect(checkout.getByText('李雷')).toBeVisible()
})

test('a paper invoice for an order that is picked up needs an address, and another one if that is deleted', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openApp(page)
  await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId: 7101 })
  await addPickupPerson(page, '李雷')
  await putIntoCart(page, { 2900001: 1201020401 })
  await openPage(page, 'OrderConfirm', { businessType: 2, hermesSubType: 2901, communityGroupHermesId: 2900001 })
  const checkout = pageNamed(page, 'OrderConfirm')
  const addresses = pageNamed(page, 'MyAddress')
  const sheet = page.getByRole('dialog', { name: '开具发票' })
  // Has the name of the button while no address is chosen. Once there is one, the button is named
  // after it and this locator finds nothing.
  const addressButton = sheet.getByRole('button', { name: '请选择收票地址' })
  const submitInvoiceForm = () => sheet.getByRole('button', { name: '申请开票' }).tap()
  // Expects an open form for a paper invoice without an address. It ends when the form has closed,
  // so the next step can use the page behind it.
  async function requestInvoiceTo(street: string) {
    await addressButton.tap()
    await addresses.getByText(street).tap()
    await submitInvoiceForm()
    await page.getByRole('button', { name: '确认' }).tap()
    await expect(sheet).toBeHidden()
  }

  // The name of this button goes on with what has been chosen, so only its beginning is compared.
  await checkout.getByRole('button', { name: /^开具发票/ }).tap()
  await sheet.getByText('纸质发票').tap()
  await sheet.getByPlaceholder('您的姓名').fill('小满')
  // Recording has to start before the form is sent, as the message is shown for a short time only.
  const toastsInForm = await recordToasts(page)
  await submitInvoiceForm()
  await expect.poll(toastsInForm).toContain('请选择收票地址')
  await requestInvoiceTo('天平路320弄6号502室')

  await checkout.getByRole('button', { name: /^开具发票/ }).tap()
  await sheet.getByRole('button', { name: /天平路/ }).tap()
  // The button for deleting lies in a row that has to be swiped aside first. An event sent
  // straight to it needs neither the swipe nor a visible button.
  await addresses.locator('.swipe', { hasText: '天平路' }).getByText('删除', { exact: true }).dispatchEvent('click')
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(addresses).not.toContainText('天平路')
  // Goes back without choosing another address, so the invoice is left with one that no longer
  // exists.
  await page.goBack()
  await sheet.getByRole('button', { name: '关闭' }).tap()
  await page.locator('.kit-toast').waitFor({ state: 'hidden' }) // the same message may still be there
  // A new recording, so that the same message from the form can't pass for the one at the order.
  const toastsAtOrder = await recordToasts(page)
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  // The order must not go through with the deleted address. The form is then filled in again with
  // another one.
  await expect.poll(toastsAtOrder).toContain('请选择收票地址')
  await checkout.getByRole('button', { name: /^开具发票/ }).tap()
  await requestInvoiceTo('文二路391号')

  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await pageNamed(page, 'OrderConfirmCashier').waitFor()
  const requests = await sandbox.requests('/frontier-trade-web/frontapi/checkout/invoice/update')
  // There are exactly two updates: the attempt without an address was stopped in the form and
  // never sent.
  expect(requests.map(({ body }) => body.goodReceiverAddress)).toEqual([
    expect.stringContaining('天平路'),
    expect.stringContaining('文二路'),
  ])
})

test('a newly added pickup person is chosen in the checkout, even after a reload', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId: 7101 })
  await putIntoCart(page, { 2900001: 1201020401 })
  await openPage(page, 'OrderConfirm', { businessType: 2, hermesSubType: 2901, communityGroupHermesId: 2900001 })
  const checkout = pageNamed(page, 'OrderConfirm')
  const form = pageNamed(page, 'MyConsigneeSet')
  // Names what the checkout shows at the moment, which is where the next round has to tap: first
  // the invitation to choose, then 李雷.
  let shownPerson = '请选择提货人'
  for (const name of ['李雷', '韩梅']) {
    await checkout.getByText(shownPerson).tap()
    // In the second round, the list of persons is loaded anew with the checkout beneath it. The
    // new person must still find the way back there.
    if (name === '韩梅') await page.reload()
    await page.getByRole('button', { name: '新增提货人' }).tap()
    await form.getByPlaceholder('请输入收货人姓名').fill(name)
    await form.getByPlaceholder('请输入提货人手机号').fill('13912345678')
    await form.getByRole('button', { name: '保存' }).tap()
    await expect(checkout.getByText(name)).toBeVisible()
    // Neither the list nor the form is left above the checkout, in both rounds.
    expect(await namesOfOpenPages(page)).toEqual(['Index', 'AboutUs', 'OrderConfirm'])
    shownPerson = name
  }
})

test('the map shows the stations around its last position, even if an earlier response comes late', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-station/choose')
  const choice = pageNamed(page, 'MyStationChoose')
  const nearest = choice.locator('.map__foot .station')
  await expect(nearest).toBeVisible()
  await expect(choice.locator('.leaflet-marker-icon').first()).toBeAttached()

  // Keeps the requests unanswered, in the order in which they came, so the story decides which one
  // is answered first.
  const heldRoutes: Route[] = []
  // Set up after the first stations have appeared, as their request would be held too. `void`
  // drops the number that `push` returns.
  await page.route(`**${search}`, (route) => void heldRoutes.push(route))
  const box = (await choice.locator('.map').boundingBox())!
  // Pulls the map 240 pixels to the left and 40 up, so its centre moves and other stations are
  // asked for.
  const swipe = () => drag(page, [box.x + 300, box.y + 100], [box.x + 60, box.y + 60])
  await swipe()
  // Waits for a request after each swipe. Two quick swipes could otherwise end in a single
  // request, and the places in the array wouldn't match the swipes.
  await expect.poll(() => heldRoutes.length).toBe(1)
  await swipe()
  await expect.poll(() => heldRoutes.length).toBe(2)
  const [first, last] = heldRoutes
  const makeStationResponse = (orgName: string) => {
    const station = { id: 1, orgName, detailAddress: '', location: [121.5, 31.2], distance: 5 }
    return { json: { code: '0', data: { selfStationList: [station], totalCount: 1 } } }
  }
  await last.fulfill(makeStationResponse('最后的自提点'))
  await expect(nearest).toContainText('最后的自提点')
  // The answer to the first position comes after the one to the last, and must not replace it.
  await first.fulfill(makeStationResponse('先前的自提点'))
  // An answer that is rightly ignored leaves no trace to wait for, so a fixed pause gives a wrong
  // change the time to show.
  await page.waitForTimeout(500)
  await expect(nearest).toContainText('最后的自提点')
})

test('while a pickup station is chosen or deleted, the page says so, and shows the result before its list has loaded', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  // Set in this order, 7101 ends up as the current station, with two earlier ones below it.
  for (const selfStationId of [7103, 7102, 7101])
    await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId })
  await openPage(page, 'MyStation')
  const stations = pageNamed(page, 'MyStation')
  const names = stations.locator('.station b')
  const earlier = stations.locator('.swipe')
  const loading = page.getByText('加载中...')
  await expect(earlier).toHaveCount(2)
  // `allTextContents` doesn't wait, which is why the count of the earlier stations is checked
  // first.
  const [current, second, third] = await names.allTextContents()
  // The rows build on each other. Choosing the first earlier station turns [current, second,
  // third] into [second, current, third]. The first earlier one is then the former current
  // station, and deleting it leaves [second, third].
  for (const [path, startChange, result] of [
    ['update', () => earlier.first().tap(), [second, current, third]],
    ['delete', () => earlier.first().getByText('删除', { exact: true }).dispatchEvent('click'), [second, third]],
  ] as const) {
    // Change and list are held apart, so that the change can be answered while the list still
    // waits.
    const respond = await holdRequests(page, `mystation/station/${path}`, 1)
    const respondWithList = await holdRequests(page, 'mystation/station/get', 1)
    await startChange()
    await page.getByRole('button', { name: '确定', exact: true }).tap()
    await expect(loading).toBeVisible()
    await expect(earlier.first()).toHaveCSS('animation-name', 'none') // the mask is the only sign
    respond()
    await expect(loading).toBeHidden()
    // The list hasn't been let through yet, so this order must come from the page itself or from
    // the answer to the change.
    await expect(names).toHaveText(result)
    const isListLoaded = page.waitForResponse(/mystation\/station\/get/)
    respondWithList()
    await isListLoaded
    // The list from the server must agree with what was shown before, or the stations would jump.
    await expect(names).toHaveText(result)
  }
})

test('the title bar leaves the page while the choice of a pickup station hangs', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  for (const selfStationId of [7102, 7101])
    await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId })
  // What would let the request go on is ignored here, so the choice stays unanswered to the end.
  await holdRequests(page, 'mystation/station/update')
  await openPage(page, 'MyStation')
  const stations = pageNamed(page, 'MyStation')
  // With two stations set, there is a single earlier one. A tap on a locator that finds several
  // elements would fail.
  await stations.locator('.swipe').tap()
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  const mask = page.getByText('加载中...')
  await expect(mask).toBeVisible()
  // The mask lies over the page but must leave the title bar within reach. If it were covered, the
  // tap would wait in vain.
  await stations.getByRole('button', { name: '返回' }).tap()
  await expect(stations).toHaveCount(0)
  // The mask belongs to the choice and has to go with its page, or it would block the one below.
  await expect(mask).toBeHidden()
})

test('of all stations, only the member’s current one looks chosen, on the map and in the list', async ({
  context,
  page,
  sandbox,
}) => {
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 31.23, longitude: 121.47 })
  await sandbox.logIn(page)
  await openApp(page)
  await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId: 7101 })
  await openPage(page, 'MyStationChoose')
  const choice = pageNamed(page, 'MyStationChoose')
  // Finds whatever button is marked as pressed. The name check fails if there are several, so it
  // also proves that there is just one.
  const chosen = choice.getByRole('button', { pressed: true })
  // The station at the foot of the map isn't the member's own, so being shown there must not make
  // it look chosen.
  await expect(choice.locator('.map__foot .station')).not.toContainText('万和公寓自提点')
  await expect(chosen).toHaveAccessibleName('万和公寓自提点')
  await choice.getByText('自提点', { exact: true }).first().tap()
  await expect(chosen).toHaveAccessibleName('万和公寓自提点')
})

test('goods for pickup have the price and stock of the station’s region on every page', async ({ page, sandbox }) => {
  // Makes region 540102 recognizable: goods there cost 777 and are sold out. Whether a page asks
  // for the right region can then be read off its price.
  await page.route(/mp\/(?:pricestock|polymerization)/, async (route) => {
    const response = await route.fetch()
    const responseBody = await response.json()
    if (route.request().url().includes('areaCode=540102'))
      for (const row of responseBody.data ?? []) Object.assign(row, { stockNum: 0, canAddCart: 0, hermesPrice: 777 })
    await route.fulfill({ response, json: responseBody })
  })
  await sandbox.logIn(page)
  await openApp(page)
  await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId: 7101 })
  await addPickupPerson(page, '李雷')
  // Puts the shopper into region 540102, while station 7101 lies in another one. A page that used
  // the shopper's place would show 777.
  await page.evaluate(() => {
    const place = { regionCode: 540102, cityCode: 540100, address: '拉萨市城关区', latitude: 29.65, longitude: 91.13 }
    window.$utils.minCache.set('location', place)
  })
  const tomatoes = { hasText: '普罗旺斯西红柿' }
  await openPage(page, 'CommunityGrouponSearchResult', { keyword: '西红柿' })
  const found = pageNamed(page, 'CommunityGrouponSearchResult').locator('.goods-tile', tomatoes).first()
  // Demands a price that doesn't begin with 777: '¥12' fits and '¥777' doesn't. Without the digit,
  // a bare currency sign would pass before the price has loaded.
  await expect(found).toContainText(/¥(?!777)\d/)

  await openPage(page, 'CommunityGrouponList')
  const list = pageNamed(page, 'CommunityGrouponList')
  const activity = list.locator('[data-press]', { hasText: '清晨鲜蔬家庭装' })
  await expect(activity).toContainText(/¥(?!777)\d/)
  // Goods that are sent by parcel have the price of the shopper's own region, not that of the station.
  await expect(list.locator('[data-press]', { hasText: '产地直发水果箱' })).toContainText('¥777')
  await activity.tap()
  const row = pageNamed(page, 'CommunityGrouponDetail').locator('.goods-tile', tomatoes)
  await expect(row).toContainText(/¥(?!777)\d/)
  await row.tap()
  const product = pageNamed(page, 'ProductDetail')
  // Goods that are sold out couldn't be bought, so the button tells that the stock, too, is that
  // of the station's region.
  await expect(product.getByRole('button', { name: '立即购买' })).toBeEnabled()
  await expect(product.locator('.info-box')).not.toContainText('777')
  await product.getByRole('button', { name: '加入购物车' }).tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(sheet).toBeHidden()

  // Chooses another station, in a region where the goods are sold out.
  await openPage(page, 'AboutUs')
  // Changes only the region of the current station in the response. The station itself stays the
  // same, so the page has to go by the region to notice the difference.
  await page.route(/mystation\/station\/get/, async (route) => {
    const responseBody = await (await route.fetch()).json()
    Object.assign(responseBody.data.currentStation, { provinceCode: 540000, cityCode: 540100, regionCode: 540102 })
    await route.fulfill({ json: responseBody })
  })
  // The product's page was opened before the change and now has to ask for the station, price and
  // stock again.
  await page.goBack()
  await product.getByRole('button', { name: '到货通知' }).tap()
  await expect.poll(() => topPageQuery(page)).toMatchObject({ areaCode: '540102' })
  // Two steps back: from the notice about new stock to the product, and from there to the
  // activity, whose row must have the new price too.
  await page.goBack()
  await page.goBack()
  await expect(row).toContainText('¥777')

  // The station has its own region again from here on, so that the goods are in stock and can be
  // ordered.
  await page.unroute(/mystation\/station\/get/)
  await openPage(page, 'CommunityGrouponCart')
  const cart = pageNamed(page, 'CommunityGrouponCart')
  // One piece was added on the product's page, so one more makes the 2 in the name of the next
  // button.
  await cart.getByRole('button', { name: '增加' }).tap()
  await cart.getByRole('button', { name: '去结算(2)' }).tap()
  await pageNamed(page, 'OrderConfirm').getByRole('button', { name: '提交订单' }).tap()
  await expect.poll(() => topPageName(page)).toBe('OrderConfirmCashier')
})
