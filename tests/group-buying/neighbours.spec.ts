/*
 * Drives the shop's pages for group purchases among neighbours in a browser, against a sandbox
 * server that records the requests it gets. A story prepares its odd replies or routes before the
 * page asks for them, taps its way through list, activity, search or cart, and then checks what
 * the page shows or what the sandbox has recorded. Requests are read through small functions, so
 * that a poll asks the sandbox afresh until the expected one has arrived. Pages are found by name
 * with `pageNamed`, while dialogs are looked up on the whole page.
 */
import {
  getFromServer,
  expect,
  holdRequests,
  recordToasts,
  openApp,
  openPage,
  pageNamed,
  stopClock,
  tapBeforeResponse,
  test,
  topPageName,
} from '../shopper'

test('a captain’s group opens only when the captain shares the activity', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13900000000' })
  await page.goto('/#/community-groupon/list')
  const list = pageNamed(page, 'CommunityGrouponList')
  await list.getByRole('button', { name: '我要开团' }).first().tap()
  // A function and not a value, because the list of requests grows during the story and has to be
  // read anew at each check.
  const sentShareRequests = () => sandbox.requests('/social-web/frontapi/common/share/code/add')
  // The first tap only opens a dialog. A share request at this point would mean that the group had
  // been opened before the captain shared anything.
  expect(await sentShareRequests()).toHaveLength(0)
  await page.getByRole('dialog').getByRole('button', { name: '我要开团' }).tap()
  await expect(page.getByRole('dialog').getByText('团长小贴士')).toBeVisible()
  await page.getByRole('button', { name: '复制链接' }).tap()
  // `bizValue` is JSON in a string, so the check looks for a piece of that text, quotes included.
  // Before the first request, `at(-1)` is undefined and the poll goes on.
  await expect.poll(async () => (await sentShareRequests()).at(-1)?.body.bizValue).toContain('"isCreateGroup":true')
})

test('sharing an activity opens a group even if the captain’s data load late or a change awaits approval', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13900000000' })
  const data = { captain: true, captainInfo: { id: 1, status: 0 } }
  // Has to be planned before the page opens, since the page asks for the captain's data while it
  // loads.
  await sandbox.planResponse({ path: '/hermes-web/frontapi/mine/captain/get', reply: { code: '0', data }, times: 9 })
  // Keeps the captain's data back. `tapBeforeResponse` gets the function that lets them through,
  // so that the button is tapped while the page doesn't know yet that the shopper is a captain.
  const respond = await holdRequests(page, '/mine/captain/get')
  await page.goto('/#/community-groupon/detail?hermesId=2900001')
  await tapBeforeResponse(
    respond,
    pageNamed(page, 'CommunityGrouponDetail').getByRole('button', { name: '分享', exact: true }),
  )
  await page.getByRole('button', { name: '复制链接' }).tap()
  const sentShareRequests = () => sandbox.requests('/social-web/frontapi/common/share/code/add')
  await expect.poll(async () => (await sentShareRequests()).at(-1)?.body.bizValue).toContain('"isCreateGroup":true')
})

test('a tap on the tip to choose a station works even while the tip is fading out', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.clock.install() // otherwise, a late response could set back the time at which the tip closes
  await page.goto('/#/community-groupon/list')
  const list = pageNamed(page, 'CommunityGrouponList')
  // The place is measured while the tip stands still, because a tap through the locator would wait
  // until the button stops changing. `boundingBox` gives null for an invisible element, hence the
  // `!`.
  const { x, y } = (await list.getByRole('button', { name: '去选择' }).boundingBox())!
  const { stepUntilSeen } = await stopClock(page)
  // The class is the one that Vue puts on an element while it leaves, so the clock stands still in
  // the middle of the fading.
  await stepUntilSeen(list.locator('.groupon-tip-leave-active button'))
  // Taps at coordinates, 10 pixels inside the button's corner, which skips the checks that a
  // locator makes before a tap.
  await page.touchscreen.tap(x + 10, y + 10)
  // Timers have to run again, or the change to the next page could wait for one of them without
  // end.
  await page.clock.resume()
  await expect.poll(() => topPageName(page)).toBe('MyStation')
  await page.goBack()
  await expect(list.getByText('未选择自提点')).toBeHidden()
})

test('goods from an activity’s page go into the neighbours’ cart', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/community-groupon/list')
  const list = pageNamed(page, 'CommunityGrouponList')
  // The menu item bears the name of the filter in force, so the caller has to say which one that
  // is in order to find it.
  const changeMenuItem = async (current: string, wanted: string) => {
    await list.locator('.menu-item', { hasText: current }).tap()
    await page.getByRole('dialog').getByRole('button', { name: wanted }).tap()
  }
  await changeMenuItem('全部活动', '仅看自提团')
  await expect(list.getByText('您还没有选择自提点')).toBeVisible()
  // The filter has to be taken back, since the activity that is tapped next must be in the list.
  await changeMenuItem('仅看自提团', '全部活动')
  await list.getByText('清晨鲜蔬家庭装').tap()

  const detail = pageNamed(page, 'CommunityGrouponDetail')
  await detail.getByRole('button', { name: '加入购物车' }).first().tap()
  // A locator searches again at each use, so this one serves for whichever dialog is open at that
  // time.
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('checkbox', { name: '500g' }).tap()
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  const sentCartRequests = () => sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')
  // `refId` is expected as a string, and `toMatchObject` doesn't convert: the number 2900001 would
  // fail. Other fields of the body are ignored.
  await expect
    .poll(async () => (await sentCartRequests()).at(-1)?.body)
    .toMatchObject({ businessType: 2, refId: '2900001' })

  // After a step back, the list doesn't load again, since nothing in it has changed.
  const sentListRequests = () => sandbox.requests('/search/frontapi/hermes/list')
  const before = (await sentListRequests()).length
  // The sheet has to be gone first, so that the step back leaves the activity's page and isn't
  // spent on an open dialog.
  await expect(sheet).toBeHidden()
  // The wait starts before the step back, because a quick response would otherwise be over before
  // anyone listens for it.
  const response = page.waitForResponse(/mystation\/station\/get/)
  await page.goBack()
  await response
  // That a request is missing can't be polled for. This extra round trip through the app's own
  // client gives a list request that the return had set off time to reach the sandbox before the
  // count is compared.
  await page.evaluate(() => window.$utils.minRequest.get('/hermes-web/frontapi/mine/captain/get'))
  expect(await sentListRequests()).toHaveLength(before)
})

test('goods can be put into the neighbours’ cart without a message even if the pickup station fails to load', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const reply = { code: '130299', message: '自提点服务维护中' }
  // The three paths differ only in the middle, for example
  // `/hermes-web/frontapi/mine/captain/get`. The high number of times keeps them failing on the
  // activity's page as well as in the cart.
  for (const service of ['mystation/station', 'mystation/hermes', 'mine/captain'])
    await sandbox.planResponse({ path: `/hermes-web/frontapi/${service}/get`, reply, times: 99 })
  await page.goto('/#/community-groupon/detail?hermesId=2900001')
  const detail = pageNamed(page, 'CommunityGrouponDetail')
  // Recording starts before the first tap, since a toast vanishes by itself and a later look at
  // the page could miss it.
  const toasts = await recordToasts(page)
  await detail.getByRole('button', { name: '加入购物车' }).first().tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('checkbox', { name: '500g' }).tap()
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(sheet).toBeHidden()
  // Only the hash of the address changes, so the document isn't loaded anew and the recording
  // covers the cart too.
  await page.goto('/#/community-groupon/cart')
  const cart = pageNamed(page, 'CommunityGrouponCart')
  await expect(cart.getByText('清晨鲜蔬家庭装')).toBeVisible()
  expect(await toasts()).not.toContain(reply.message)
  // Without a pickup station, the cart is requested for the shopper's own region.
  const path = '/frontier-trade-web/frontapi/cart/community/list'
  // Values in a query are text, so the region is compared as '310115' and not as a number.
  expect((await sandbox.requests(path)).at(-1)?.query).toMatchObject({ regionCode: '310115' })

  // The response may contain a neighbours' purchase without any goods. The cart then counts as empty.
  const data = { cartViewList: [{ refId: 2900001, cartStoreList: [], cartSummary: {} }] }
  await sandbox.planResponse({ path, reply: { code: '0', data }, times: 9 })
  // The cart is open already and wouldn't ask again by itself. The reload makes it fetch the
  // planned reply.
  await page.reload()
  await expect(cart.getByText('您的购物车还没有商品')).toBeVisible()
})

test('a search of the neighbours’ groups that finds no goods can still find activities, with the chosen filter', async ({
  page,
  sandbox,
}) => {
  // `productList` is null here and not an empty array, so the page has to cope with both a missing
  // list and a search without results.
  const data = { productList: null, sortByList: [] }
  await sandbox.planResponse({ path: '/search/frontapi/search/list', reply: { code: '0', data }, times: 9 })
  await page.goto(`/#/community-groupon/search-result?keyword=${encodeURIComponent('水果')}`)
  const found = pageNamed(page, 'CommunityGrouponSearchResult')
  await expect(found.getByText('抱歉，没有找到相关结果')).toBeVisible()
  await found.getByRole('button', { name: '活动' }).tap()
  await expect(found.getByText('产地直发水果箱')).toBeVisible()

  // The filter is changed under the activities, and the two taps after it go to the goods and
  // back. The button's name then tells whether the choice has outlived the switch.
  await found.getByRole('button', { name: '全部活动' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '仅看自提团' }).tap()
  await found.getByRole('button', { name: '商品' }).tap()
  await found.getByRole('button', { name: '活动' }).tap()
  await expect(found.getByRole('button', { name: '仅看自提团' })).toBeVisible()
})

test('goods found by a search of the neighbours’ groups go into the neighbours’ cart, also from their product page', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto(`/#/community-groupon/search-result?keyword=${encodeURIComponent('普罗旺斯西红柿')}`)
  const found = pageNamed(page, 'CommunityGrouponSearchResult')
  await found.getByRole('button', { name: '两列显示' }).tap()
  await found.getByRole('button', { name: '加入购物车' }).first().tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('checkbox', { name: '5斤装' }).tap()
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  const sentCartRequests = () => sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')
  // `expect.anything()` accepts whatever isn't null or undefined. The id of the activity depends
  // on the search result, so the story only demands that there is one.
  await expect
    .poll(async () => (await sentCartRequests()).at(-1)?.body)
    .toMatchObject({ businessType: 2, refId: expect.anything() })

  await found.getByText('普罗旺斯西红柿').first().tap()
  const product = pageNamed(page, 'ProductDetail')
  await product.getByRole('button', { name: '加入购物车' }).tap()
  // `sheet` now finds the dialog that the product's page has opened, not the one from the search
  // result.
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  // The whole history is compared, so the list must hold exactly two additions, both of type 2. A
  // repeated request would fail as well as one for the ordinary cart.
  await expect.poll(async () => (await sentCartRequests()).map(({ body }) => body.businessType)).toEqual([2, 2])
})

test('goods that are added to complete a promotion in the neighbours’ cart go into that cart', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  const [hermesId, refId] = [2900002, 2900002] // all goods of the promotion belong to the activity with the same id
  const reply = { code: '0', data: { tagDesc: '满59元可得赠品' } }
  await sandbox.planResponse({ path: '/hermes-web/frontapi/common/activity/info/get', reply })
  await openPage(page, 'Hermes', { hermesId, refId, businessType: 2 })
  // Gives the bodies of all additions so far, in the order in which the sandbox recorded them.
  const sentCartAdditions = async () =>
    (await sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')).map(({ body }) => body)
  // The page gets the id as a number but is expected to send it as a string, hence the conversion.
  const cart = { businessType: 2, refId: String(refId) }
  // Works on both pages, since their goods have the same button and the sheet opens above either.
  // It ticks the first choice in the sheet and doesn't wait for the request, which is left to the
  // caller.
  async function addToCart(name: 'Hermes' | 'SearchResult') {
    await pageNamed(page, name).getByRole('button', { name: '加入购物车' }).first().tap()
    const sheet = page.getByRole('dialog')
    await sheet.getByRole('checkbox').first().tap()
    await sheet.getByRole('button', { name: '加入购物车' }).tap()
  }
  await addToCart('Hermes')
  // For arrays, `toMatchObject` also compares the length, so one addition is expected here and two
  // at the end. Waiting here keeps the two from being mixed up.
  await expect.poll(sentCartAdditions).toMatchObject([cart])
  // What looks like a search field is a button on this page. The real input, with the same text as
  // its placeholder, appears after the tap.
  await pageNamed(page, 'Hermes').getByRole('button', { name: '请输入商品名称' }).tap()
  await page.getByPlaceholder('请输入商品名称').fill('赣南脐橙')
  await page.keyboard.press('Enter')
  await addToCart('SearchResult')
  await expect.poll(sentCartAdditions).toMatchObject([cart, cart])
})

test('an activity without goods doesn’t keep the other activities from showing prices', async ({ page }) => {
  // Registered before the page opens, so that the first list already comes with an activity whose
  // goods are null.
  await page.route('**/search/frontapi/hermes/list', async (route) => {
    const response = await route.fetch()
    const responseBody = await response.json()
    responseBody.data.hermesInfoList[0].mpInfoList = null
    // Passing `response` keeps its status and headers, while `json` replaces the body.
    await route.fulfill({ response, json: responseBody })
  })
  await page.goto('/#/community-groupon/list')
  const goods = pageNamed(page, 'CommunityGrouponList').getByRole('listitem')
  // `nth` counts from 0, so this is the second item. The check waits, which matters if prices come
  // after the goods.
  await expect(goods.nth(1)).toContainText('¥')
})

test('an activity that ends while its page is open can no longer be shared', async ({ page, sandbox }) => {
  const path = '/hermes-web/frontapi/communitygroupon/info/get'
  await page.goto('/#/community-groupon/detail?hermesId=2900002')
  const activity = pageNamed(page, 'CommunityGrouponDetail')
  const share = activity.getByRole('button', { name: '分享' })
  // Shows that the locator does find the button while the activity runs. Otherwise the later count
  // of 0 would prove nothing.
  await expect(share).toBeVisible()
  const activityInfo = await getFromServer(page, path, { hermesId: 2900002 })
  // Takes the real activity and replaces only its end. The end is reckoned from the sandbox's
  // clock, not from that of the test: if `now` gives 1000000, the activity ends at 1003000.
  const reply = { code: '0', data: { ...activityInfo, endTime: (await sandbox.now()) + 3000 } }
  await sandbox.planResponse({ path, reply, times: 99 })
  // The page has its data already, so it has to load again to learn of the earlier end.
  await page.reload()
  await expect(activity.getByText('活动已结束')).toBeVisible()
  // Checked after the notice has appeared, and with a count, so the button must be gone from the
  // page and not merely invisible.
  await expect(share).toHaveCount(0)
  await activity.getByRole('button', { name: '更多团购' }).tap()
  await expect(pageNamed(page, 'CommunityGrouponList')).toBeVisible()
})

test('goods that belong to two activities show the price of each activity there', async ({ page }) => {
  await page.goto('/#/community-groupon/list')
  const list = pageNamed(page, 'CommunityGrouponList')
  // Finds the activity's card by its title and gives the goods inside it, which keeps the same
  // goods in two cards apart.
  const goodsOf = (title: string) => list.locator('[data-press]').filter({ hasText: title }).getByRole('listitem')
  const carrots = [goodsOf('清晨鲜蔬家庭装').last(), goodsOf('根茎菜囤货团').last()]
  // `innerText` below reads once without waiting, so a number has to be there first. The `!` after
  // `match` relies on this too.
  for (const one of carrots) await expect(one).toContainText(/\d/)
  // Takes the first run of digits and dots, so '¥12.80' gives '12.80'. The price must therefore
  // come before any other number in the item's text.
  const [dearer, cheaper] = await Promise.all(carrots.map(async (one) => (await one.innerText()).match(/[\d.]+/)![0]))
  // Compared as numbers, since as text '9.9' would come after '12.8'. The checks below use the
  // text again, because a number would lose a final zero.
  expect(Number(cheaper)).toBeLessThan(Number(dearer))

  await list.getByText('根茎菜囤货团').tap()
  const detail = pageNamed(page, 'CommunityGrouponDetail')
  const carrot = detail.getByRole('listitem').filter({ hasText: '沙地胡萝卜' })
  await expect(carrot).toContainText(cheaper)
  await carrot.getByRole('button', { name: '加入购物车' }).tap()
  await expect(page.getByRole('dialog')).toContainText(cheaper)
})
