/*
 * Plays promotions that involve several people: group purchases, bargains, and the lists of open
 * groups that change while they are shown. Where two shoppers matter, each has a page of their
 * own, and an id or code read from the first page leads the second to the same group or bargain.
 * Buttons pressed in the sandbox stand for further friends. Tests of moving lists hold back or
 * rewrite responses and drive the page's clock, so that they know which state is on the screen
 * when they tap or measure.
 */
import { productAndSkuById } from '../../sandbox/world/goods/goods'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import type { Page, Route } from '@playwright/test'
import {
  getFromServer,
  expect,
  logInByPassword,
  loseResponse,
  openApp,
  openPage,
  pageNamed,
  topPageQuery,
  stopClock,
  postToServer,
  test,
} from '../shopper'

/** Pays on the payment page. The payment provider then leads back to the app. */
async function payAtCashier(page: Page) {
  await page.getByRole('button', { name: /^微信支付 ¥/ }).tap()
  await page.getByRole('button', { name: '支付成功' }).tap()
}

test('a group is founded by paying, and a friend joins it through the shared link', async ({
  page,
  browser,
  friend,
  sandbox,
}) => {
  // Two purchases and several pages follow, which needs more time than an ordinary test.
  test.setTimeout(180_000)
  const goods = await getFromServer(page, '/hermes-web/frontapi/collage/mp/list')
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto(`/#/product/detail?mpId=${goods[0].mpId}`)
  await page.getByRole('button', { name: '发起拼团' }).tap()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /拼团|购买|确定/ })
    .last()
    .tap()
  await page.getByRole('button', { name: '提交订单' }).tap()
  await payAtCashier(page)
  const group = pageNamed(page, 'HermesCollageDetail')
  // Waits for the group's page to show its data before its address is read.
  await expect(group.getByText('人拼团成功').first()).toBeVisible()

  const { code, missing } = await page.evaluate(async () => {
    // The address may hold the group's code or just the order's. Both are sent, with an empty text
    // for a lacking one, and the code is taken from the service's answer.
    const { query } = window.$utils.router.currentRoute
    const requestedParams = new URLSearchParams({ codes: query.code ?? '', orderCode: query.orderCode ?? '' })
    const { data } = await (await fetch(`/hermes-web/frontapi/collage/info/get?${requestedParams}`)).json()
    return { code: data[0].code, missing: data[0].targetMembers - data[0].currentMembers }
  })
  // Counts from 1, so one place stays free for the friend who joins through the link. With 3
  // members wanted and 1 present, 2 are missing and the button is pressed once.
  for (let friend = 1; friend < missing; friend++) await sandbox.press('groups', code, '好友参团')

  const link = { type: 57, platformId: 1, bizValue: code }
  const share = await postToServer(page, '/social-web/frontapi/common/share/code/add', link)
  await sandbox.logIn(friend, { hasAddresses: true })
  // Removes the type of the promotion from the prices, as if the service didn't send it.
  await friend.route(/searchresult\/mp/, async (route) => {
    const response = await (await route.fetch()).json()
    for (const row of response.data) delete row.hermesType
    await route.fulfill({ json: response })
  })
  await friend.goto(`/?shareCode=${share.shareCode}`)
  await friend.getByRole('button', { name: '立即参团' }).tap()
  await friend
    .getByRole('dialog')
    .getByRole('button', { name: /拼团|参团|购买|确定/ })
    .last()
    .tap()
  // The order reaches the service, but its response is lost. The friend must still get to the
  // payment, and the list below must hold one order, not two.
  await loseResponse(friend, '/checkout/submitorder/post')
  await friend.getByRole('button', { name: '提交订单' }).tap()
  await payAtCashier(friend)
  await expect(friend.getByText('恭喜您拼团成功！')).toBeVisible()
  expect(await getFromServer(friend, '/oms-api/frontapi/myorder/query/list')).toHaveLength(1)
  const [{ memberInfo, targetMembers }] = await getFromServer(friend, '/hermes-web/frontapi/collage/info/get', {
    codes: code,
  })
  // The number of different members and the number of rows must both equal the group's size. A
  // member entered twice would make the two differ.
  expect(new Set(memberInfo.map(({ userId }: { userId: number }) => userId)).size).toBe(targetMembers)
  expect(memberInfo).toHaveLength(targetMembers)
  await openPage(page, 'HermesMyCollage')
  const owned = pageNamed(page, 'HermesMyCollage')
  await owned.getByText('拼团成功', { exact: true }).tap()
  await expect(owned.getByRole('button', { name: '订单详情' })).toBeVisible()
  // Goes back to the group's page, which was opened before the friend joined and must now show the
  // group as complete.
  await page.goBack()
  await expect(group.getByText('恭喜您拼团成功！')).toBeVisible()

  // A new context shares no cookies or storage with the other pages, so this visitor isn't logged
  // in.
  const stranger = await (await browser.newContext()).newPage()
  await stranger.goto(`/#/hermes/collage-detail-share?code=${code}`)
  await expect(stranger.getByText(/人跟团，拼团成功！/)).toBeVisible()
  await expect(stranger.getByRole('button', { name: '立即参团' })).toHaveCount(0)
})

test('buying a product of a group purchase alone costs the ordinary price', async ({ page, sandbox }) => {
  const [{ mpId }] = await getFromServer(page, '/hermes-web/frontapi/collage/mp/list')
  // The ordinary price comes from the sandbox's goods and not from the page, so a group price
  // shown by mistake can't agree with itself.
  const { price } = productAndSkuById(mpId)!.product!.skus[0]
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto(`/#/product/detail?mpId=${mpId}`)
  await page.getByRole('button', { name: '一人团' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '一人团' }).tap()
  await expect(pageNamed(page, 'OrderConfirm')).toContainText(`¥${price}`)
  const [{ body }] = await sandbox.requests('/frontier-trade-web/frontapi/checkout/initorder/post')
  // The comparison is of the whole row. A promotion's id or type left in it would fail the test,
  // even if the price on the page were right.
  expect(body.mpList).toEqual([{ storeMpId: expect.anything(), num: 1 }])
})

test('a friend lowers the price of a bargain once despite a lost response, and the member buys at the lowest price', async ({
  page,
  friend,
  sandbox,
}) => {
  test.setTimeout(180_000)
  const goods = await getFromServer(page, '/hermes-web/frontapi/bargain/mp/list')
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto(`/#/hermes/bargain-detail?mpId=${goods[1].mpId}&hermesId=${goods[1].hermesId}`)
  await page.getByRole('button', { name: /送至/ }).tap()
  await page.getByRole('dialog').getByText('世纪大道100号12楼').tap()
  await page.getByRole('button', { name: '发起砍价' }).tap()
  // The loss is prepared before the sheet's button sends the request. The bargain's page must open
  // nevertheless.
  await loseResponse(page, '/bargain/order/add')
  const sheet = page.getByRole('dialog')
  // Picks the first variant by ticking each of its values, so it works for any number of
  // attributes.
  for (const value of productAndSkuById(goods[1].mpId)!.product.skus[0].values)
    await sheet.getByRole('checkbox', { name: value, exact: true }).check()
  await sheet.getByRole('button', { name: '开始砍价' }).tap()
  const bargainPage = pageNamed(page, 'HermesInitiateBargaining')
  await expect(bargainPage.getByText('自己先砍一刀')).toBeVisible()
  // The id exists only once the bargain has been started, and is what the friend's link is made
  // of.
  const { id } = await topPageQuery(page)

  await friend.goto(`/#/hermes/bargain-link?id=${id}`)
  await friend.getByRole('button', { name: '立即查看' }).tap()
  await friend.getByRole('button', { name: '帮好友砍一刀' }).tap()
  // The friend came without being logged in, so the first tap led to the login. Afterwards the
  // steps from the link are repeated.
  await logInByPassword(friend, '13900000000')
  await friend.getByRole('button', { name: '立即查看' }).tap()
  await loseResponse(friend, '/bargain/order/record/add')
  await friend.getByRole('button', { name: '帮好友砍一刀' }).tap()
  await expect(friend.getByText('帮好友砍掉')).toBeVisible()
  await friend.getByRole('button', { name: '关闭' }).last().tap()
  // The popup covers the button until it has faded out.
  await friend.waitForTimeout(1000)
  await friend.getByRole('button', { name: '帮好友砍一刀' }).tap()
  // Proves that the cut with the lost response was counted, since a second one is now refused.
  await expect(friend.getByText('您已经帮好友砍过啦~')).toBeVisible()

  // Further friends bring the price down to its lowest, which the checkout is compared with.
  for (let cut = 0; cut < 8; cut++) await sandbox.press('bargains', id, '好友砍一刀')
  // Leaves the bargain's page and returns to it, because the cuts were made outside the page.
  await openPage(page, 'HermesMyBargain')
  await page.goBack()
  // Keeps digits and the decimal point. A text of "底价￥99" becomes "99", and is looked for at the
  // checkout as "99.00".
  const lowest = (await bargainPage.getByText(/^底价￥/).textContent())!.replace(/[^\d.]/g, '')
  await bargainPage.getByRole('button', { name: '立即下单' }).tap()
  const checkout = pageNamed(page, 'OrderConfirm')
  await expect(checkout).toContainText('世纪大道100号12楼')
  await expect(checkout).toContainText(Number(lowest).toFixed(2))
})

test('friends with the same name and amount all appear in a bargain’s list, and nobody twice', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const path = '/hermes-web/frontapi/bargain/order/info'
  const makeBargainResponse = (bargainHistory: object[], total: number) => ({
    code: '0',
    data: { id: 1, status: 1, bargainEndTime: '2099-01-01 00:00:00', bargainHistory, total },
  })
  // Nine rows are equal in every field, so the page can't tell repeated rows from different
  // friends by name and amount alone.
  const same = { nickname: '微信用户', bargainPrice: 0.01 }
  const first = [...Array(9).fill(same), { nickname: '小满', bargainPrice: 1 }]
  // Page 1 holds 10 of 11 rows. With one more friend at the top, the total is 12 and the tenth
  // row, 小满, becomes the eleventh, which is the first of page 2. Shown naively, it would appear
  // twice.
  await sandbox.planResponse({ path, query: { page: '1' }, reply: makeBargainResponse(first, 11), times: 2 })
  // Another friend has lowered the price before the second page is loaded, so one row has moved to that page.
  await sandbox.planResponse({
    path,
    query: { page: '2' },
    reply: makeBargainResponse([first[9], { nickname: '阿禾' }], 12),
  })
  await page.goto('/#/hermes/initiate-bargaining?id=1')
  await expect(page.getByText('微信用户')).toHaveCount(9)
  // Scrolling to the end makes the list load its second page.
  await page
    .locator('.page__scroller')
    .last()
    .evaluate((scroller) => scroller.scrollTo(0, scroller.scrollHeight))
  await expect(page.getByText('阿禾')).toBeVisible()
  await expect(page.getByText('小满')).toHaveCount(1)
})

/**
 * The constant assertion keeps the names as literal types, which the lookup of a page by name can
 * check.
 */
const floating = [
  { name: 'HermesCollage', address: '/#/hermes/collage', way: '我的团单', button: '去拼团' },
  { name: 'SearchResult', address: '/#/search/result?keyword=苹果', way: '购物车', button: '加入购物车' },
] as const
for (const { name, address, way, button } of floating)
  test(`the floating button ${way} on ${name} never covers the buttons of the goods`, async ({ page, sandbox }) => {
    await sandbox.logIn(page)
    await page.goto(address)
    const shown = pageNamed(page, name)
    const scroller = shown.locator('.page__scroller')
    const buttons = shown.getByRole('button', { name: button })
    await expect(buttons.first()).toBeVisible()
    // The steps add up to offsets of 0, 70, 130, 180 and 680 pixels, so the goods' buttons pass
    // the floating one at different heights.
    for (const step of [0, 70, 60, 50, 500]) {
      await scroller.evaluate((scroller, step) => scroller.scrollBy(0, step), step)
      const findCoveredButtons = async () => {
        // Measured again at each poll, since the floating button may need a moment to move out of
        // the way.
        const own = (await shown.getByRole('button', { name: way, exact: true }).boundingBox())!
        const tops = await buttons.evaluateAll((all) => all.map((button) => button.getBoundingClientRect().toJSON()))
        // Without goods on the page, no button could be covered and the test would pass for
        // nothing.
        expect(tops.length).toBeGreaterThan(2)
        // Two ranges overlap if each begins before the other ends. For a floating button from 600
        // to 650, a button from 640 to 670 counts as covered, and one from 650 on doesn't. The
        // horizontal position is ignored, which makes the test stricter.
        return tops.filter(({ top, bottom }) => top < own.y + own.height && bottom > own.y)
      }
      await expect.poll(findCoveredButtons).toEqual([])
    }
  })

test('the floating share button stays in its place while the list of open groups changes', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  let turn = 0
  await page.route(/collage\/canjoin\/list/, async (route) => {
    // Whatever page the app asks for, the first one is fetched, so that there are groups to show
    // at each turn.
    const response = await route.fetch({
      url: route
        .request()
        .url()
        .replace(/page=\d+/, 'page=1'),
    })
    const { code, data } = await response.json()
    turn++ // in each response, the groups that the shopper can join have new codes
    // JSON leaves out undefined values, so this removes the field from the rows.
    const alone = { joinGroupMembers: undefined }
    const groups = data.map((group: { code: string }) => ({ ...group, ...alone, code: `${group.code}-${turn}` }))
    await route.fulfill({ json: { code, data: groups } })
  })
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.groupBuying()}`)
  await expect(page.locator('.groups__row').first()).toBeVisible()
  await expect.poll(() => turn).toBe(2) // by now, the floating button has moved to its place
  const button = page.getByRole('button', { name: '分享赚' })
  const tops = new Set<number>()
  // Samples the button's position about every 50 ms until the third response has come. The set
  // keeps different values only, so a single entry means that the button hasn't moved.
  while (turn < 3) {
    tops.add(await button.evaluate((button) => Math.round(button.getBoundingClientRect().top)))
    await page.waitForTimeout(50)
  }
  expect([...tops]).toHaveLength(1)
})

// Both cases tap the same spot after new groups have arrived. Right after the change, the tap
// still counts for the old group 下1, while 700 ms later it counts for the new 下2.
for (const [when, wait, joined] of [
  ['has just come joins the one that was there', 0, '下1'],
  ['has been there for a while joins it', 700, '下2'],
] as const)
  test(`a tap on an open group that ${when}`, async ({ page, sandbox }) => {
    await sandbox.logIn(page)
    let turn = 0
    let respond = () => {}
    // The promise runs its function at once, so the empty function above has been replaced before
    // any request can use it.
    const released = new Promise<void>((resolve) => (respond = resolve))
    await page.route(/collage\/canjoin\/list/, async (route) => {
      const first = route
        .request()
        .url()
        .replace(/page=\d+/, 'page=1')
      const { code, data } = await (await route.fetch({ url: first })).json()
      // Every response has two groups named after its turn: 上1 and 下1, then 上2 and 下2. The code in
      // the address at the end thus tells which response the joined group came from.
      const groups = ['上', '下'].map((prefix) => ({ ...data[0], code: prefix + (turn + 1), joinGroup: 1 }))
      // The first response passes at once. The second waits until the test releases it, and later
      // ones no longer wait, as the promise stays resolved.
      if (++turn > 1) await released
      await route.fulfill({ json: { code, data: groups } })
    })
    await page.goto(`/#/product/detail?mpId=${exampleProductIds.groupBuying()}`)
    const rows = page.locator('.groups__row')
    await expect(rows).toHaveCount(2)
    await rows.last().evaluate((row) => row.scrollIntoView({ block: 'center' }))
    // The second request has arrived and is being held, so the list can't change while the row is
    // measured.
    await expect.poll(() => turn).toBe(2)
    // The tap uses coordinates taken before the change, like a finger already on its way. A
    // locator would follow the row instead.
    const { x, y, width, height } = (await rows.last().boundingBox())!
    // The clock stops before the response is released, so the moment at which the new rows appear
    // can be caught.
    const { stepUntilSeen } = await stopClock(page)
    respond()
    // A fourth row means that the old pair and the new pair are both in the list.
    await stepUntilSeen(rows.nth(3))
    await page.clock.runFor(wait)
    await page.waitForTimeout(wait) // waits for real time, since the sliding doesn't follow the page's clock
    // Aims 30 pixels inside the right edge, at half the row's height.
    await page.touchscreen.tap(x + width - 30, y + height / 2)
    await page.clock.resume()
    await expect.poll(() => topPageQuery(page)).toEqual({ code: joined })
  })

test('an open group that has the focus stays in the changing list, and can be joined', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.clock.install()
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.groupBuying()}`)
  const groups = page.getByRole('button', { name: /去参团$/ })
  // Each attempt moves the clock on by 3.3 seconds and counts again, until enough groups have come
  // into the list.
  await expect(async () => {
    await page.clock.fastForward(3300)
    expect(await groups.count()).toBeGreaterThanOrEqual(5) // not an exact number, since other stories may open groups, too
  }).toPass({ intervals: [100] })
  await groups.nth(2).focus()
  // Follows the focus and not the position in the list, as the third button may be another group
  // later.
  const focusedGroup = page.locator(':focus') // other stories may open groups above it
  const name = await focusedGroup.innerText()
  const countGroupRequests = async () => (await sandbox.requests('/hermes-web/frontapi/collage/canjoin/list')).length
  // Counted before the clock moves on, so that the requests made for filling the list don't count
  // as repeated ones.
  const before = await countGroupRequests()
  await expect(async () => {
    await page.clock.fastForward(3300)
    expect(await countGroupRequests()).toBeGreaterThan(before + 4) // by then, all open groups have been requested again, two at a time
  }).toPass({ intervals: [100] })
  expect(await groups.count()).toBeGreaterThanOrEqual(5)
  // Compares the beginning of the text alone, so a change further on in the row doesn't fail the
  // test.
  expect((await focusedGroup.innerText()).slice(0, 4)).toBe(name.slice(0, 4))
  await focusedGroup.tap()
  await expect(page.getByRole('dialog', { name: '选择商品规格' })).toBeVisible()
})

test('the member’s groups don’t push down the goods when they load late, and appear after a scroll back to the top', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  const heldRoutes: Route[] = []
  // Keeps the route without answering it, so the request stays pending until the test continues
  // it.
  await page.route(/collage\/user\/get/, (route) => void heldRoutes.push(route))
  await page.goto('/#/hermes/collage')
  const button = page.getByRole('button', { name: '去拼团' }).nth(1)
  const scroller = page.locator('.page__scroller').last()
  // Reads both the scroll offset and the place on the screen. A shift of the goods could show in
  // either of them.
  const readPositions = async () => [
    await scroller.evaluate(({ scrollTop }) => scrollTop),
    (await button.boundingBox())!.y,
  ]
  await expect(button).toBeVisible()
  const before = await readPositions()
  await expect.poll(() => heldRoutes.length).toBe(1)
  // The waiting starts before the request is continued, or a quick response could be missed.
  const response = page.waitForResponse(/collage\/user\/get/)
  await heldRoutes[0].continue()
  await response
  await page.waitForTimeout(300)
  expect(await readPositions()).toEqual(before)
  // Scrolls down by 900 pixels and then up by more than that. The browser stops at the top, so the
  // exact distance doesn't matter.
  for (const distance of [900, -2000]) {
    await scroller.evaluate((scroller, distance) => scroller.scrollBy(0, distance), distance)
    await page.waitForTimeout(300)
  }
  await expect(page.getByRole('button', { name: '邀请好友' })).toBeInViewport()
})

test('a promotion’s id of 19 digits reaches the services unchanged', async ({ page, sandbox }) => {
  // Larger than 2^53 − 1, the greatest integer that a number holds exactly. If the app converted
  // it, 1234567890123456800 would reach the services.
  const hermesId = '1234567890123456789'
  // The services take the id under different names, so either parameter is accepted.
  const requestedPromotionIds = async (path: string) =>
    (await sandbox.requests(path)).map(({ query }) => query.hermesId ?? query.id)
  await openApp(page)
  // Each page is paired with a service that it asks with the promotion's id. One page that keeps
  // the id as text says nothing about the others.
  for (const [name, path] of [
    ['HermesBargainDetail', '/social-web/frontapi/searchresult/mp/pricestock/list'],
    ['Hermes', '/hermes-web/frontapi/common/activity/info/get'],
    ['ProductTrial', '/hermes-web/frontapi/trial/hermes/get'],
    ['ProductDetail', '/hermes-web/frontapi/productdetail/mp/hermesbelt/get'],
  ] as const) {
    await openPage(page, name, { hermesId, mpId: exampleProductIds.plain, hermesType: 2900, hermesSubType: 2902 })
    await expect.poll(() => requestedPromotionIds(path)).toContain(hermesId)
  }
})
