/*
 * Receives coupons in the coupon centre, on the home page, in the member centre and for points,
 * and compares what the pages show with what has reached the server. Much of it is about lost
 * requests and responses: however often the member taps, one coupon may be received and its points
 * spent once. Routes cut the connection at a chosen moment, and the sandbox's count of requests
 * then tells whether the app has sent a second one. Recording of toasts starts before the tap that
 * causes them, since a toast can vanish before an assertion looks for it.
 */
import {
  expect,
  holdRequests,
  logInByPassword,
  loseResponse,
  recordToasts,
  openHome,
  openPage,
  pageNamed,
  namesOfOpenPages,
  postToServer,
  test,
} from '../shopper'

const receiving = '/hermes-web/frontapi/common/user/coupon/receive'

test('a coupon from the coupon centre can be used at once, and appears among the member’s coupons', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/coupon/center')
  const toasts = await recordToasts(page)
  const card = page.locator('.coupon-card').filter({ hasText: '新人见面礼' })
  // The response is lost on purpose, so the card can't rely on it to learn that the coupon was
  // received.
  await loseResponse(page, receiving)
  await card.getByRole('button', { name: '立即领取' }).dblclick()
  await expect(card.getByRole('img', { name: '已领取' })).toBeVisible()
  expect(await toasts()).toContain('领取成功')
  // Neither the second click nor the lost response may lead to another request.
  expect(await sandbox.requests(receiving)).toHaveLength(1)
  await card.getByRole('button', { name: '立即使用' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('Hermes')

  await page.goto('/#/my-coupon')
  await expect(page.getByRole('tab', { name: '全部(1)' })).toBeVisible()
  // The first tap narrows the list to a kind of coupon that the member doesn't have. The same
  // button tapped again lifts the filter, without which there would be no card to open below.
  await page.getByRole('button', { name: '店铺券' }).tap()
  await expect(page.getByText('暂无优惠券')).toBeVisible()
  await page.getByRole('button', { name: '店铺券' }).tap()
  await page.locator('.coupon-list__card').tap()
  await expect(page.getByText(/券号：LM\d+/)).toBeVisible()
  await page.getByRole('button', { name: '切换条形码' }).tap()
  await expect(page.getByRole('img', { name: /条形码/ })).toBeVisible()
})

test('the home page offers no coupon that the member already has, wherever it was received', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openHome(page)
  const home = pageNamed(page, 'Index')
  // Finds the button by its role alone, because its text is what changes, from 领取 to 已领取.
  const ticket = (amount: string) => home.locator('.ticket').filter({ hasText: amount }).getByRole('button')
  await ticket('¥30').tap()
  await expect(ticket('¥30')).toHaveText('已领取')
  // Covers the home page while the freight coupon is received by a direct request. The home page
  // sees no tap for it, and has to catch up when the step back shows it again.
  await openPage(page, 'AboutUs')
  const freightCouponId = 3500005
  await postToServer(page, receiving, { id: freightCouponId })
  await page.goBack()
  await expect(ticket('¥8')).toHaveText('已领取')
  // A coupon that nobody received must keep its offer, so marking all tickets as received would
  // fail here.
  await expect(ticket('9折')).toHaveText('领取')
})

test('a coupon with a random amount shows the same amount on every page', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/coupon/center')
  const response = page.waitForResponse(`**${receiving}`)
  await page.locator('.coupon-card').filter({ hasText: '手气红包' }).getByRole('button', { name: '立即领取' }).tap()
  // The amount isn't known in advance, so it is read from the response and then looked for in the
  // dialog, in the member's list and on the coupon's own page.
  const { faceValue } = (await (await response).json()).data
  await expect(page.getByRole('dialog').getByText(`¥${faceValue}`)).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: '关闭' }).tap()

  await page.goto('/#/my-coupon')
  const mine = page.locator('.coupon-list__card').filter({ hasText: '手气红包' })
  await expect(mine.locator('.coupon-value')).toHaveText(`¥${faceValue}`)
  await mine.tap()
  await expect(page.locator('.coupon-head__value')).toHaveText(`¥${faceValue}`)
})

test('receiving a coupon shows the service’s message if it is refused, and succeeds if it is confirmed without data', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/coupon/center')
  const toasts = await recordToasts(page)
  for (const [title, code, message] of [
    ['手气红包', '253503', '手气红包已抢光'],
    ['新人见面礼', '253509', '见面礼已领完'],
  ]) {
    // Planned just before the tap that uses it, so each title meets its own refusal. The toast
    // must carry the service's words, not a general message.
    await sandbox.planResponse({ path: receiving, reply: { code, message } })
    await page.locator('.coupon-card').filter({ hasText: title }).getByRole('button', { name: '立即领取' }).tap()
    await expect.poll(toasts).toContain(message)
  }

  await page.goto('/#/my-vip-center')
  const coupon = page.locator('.interest-coupon').first()
  // Code 0 without data still means success, so the button has to change although the reply says
  // nothing about the coupon.
  await sandbox.planResponse({ path: receiving, reply: { code: '0' } })
  await coupon.getByRole('button', { name: '立即领取' }).tap()
  await expect(coupon.getByRole('button', { name: '已领取' })).toBeVisible()
})

test('a coupon can be bought only with enough points, whatever price the URL names', async ({ page, sandbox }) => {
  const planBalance = (balanceAmount: number) =>
    sandbox.planResponse({
      path: '/membra-web/frontapi/myintegral/account/get',
      reply: { code: '0', data: { balanceAmount } },
    })
  await sandbox.logIn(page)
  await planBalance(200)
  // The URL claims a price of 1 point and a description. The button must name the real price of
  // 200, and the text free must not appear anywhere on the page.
  await page.goto('/#/my-integral/exchange-detail?hermesId=3500018&spentPoints=1&descZh=free')
  const button = page.getByRole('button', { name: '200积分兑换' })
  await expect(button).toBeEnabled()
  // Planned before the tap, for the time after the purchase: 199 is one point short of 200, so the
  // button must end up disabled. The balance of 200 before it was just enough.
  await planBalance(199)
  await sandbox.planResponse({ path: receiving, reply: { code: '0', data: { isReceive: 1, canReceive: 1 } } })
  const toasts = await recordToasts(page)
  await button.tap()
  await expect.poll(toasts).toContain('兑换成功')
  await expect(button).toBeDisabled()
  await expect(page.getByText('free')).toHaveCount(0)
})

test('buying a coupon with points after a lost request works, even if points were spent elsewhere meanwhile', async ({
  page,
  sandbox,
}) => {
  const ownCouponsUrl = '**/mycoupon/coupon/list*'
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-integral/exchange-detail?hermesId=3500018')
  const button = page.getByRole('button', { name: '200积分兑换' })
  await expect(button).toBeEnabled()
  const toasts = await recordToasts(page)
  // The request is aborted before it reaches the server, so no coupon is received and no points
  // are spent. From that moment the list of the member's coupons fails too, which leaves the page
  // unable to find out what happened. The list is cut off only here, so that the page can load it
  // normally before the tap.
  await page.route(`**${receiving}`, async (route) => {
    await page.route(ownCouponsUrl, (route) => route.abort())
    await route.abort()
  })
  await button.tap()
  await expect.poll(toasts).toContain('网络不给力')
  // Removes both routes, the one for receiving and the one added inside it.
  await page.unrouteAll()
  // The member spends points on something else, so fewer points don't prove that the coupon was received.
  await postToServer(page, '/hermes-web/frontapi/lottery/post', { hermesId: 1700001, isPointExchange: 1 })
  await loseResponse(page, receiving)
  // The service sends no data about the coupon on offer. This must not matter.
  await sandbox.planResponse({ path: '/hermes-web/frontapi/couponcenter/coupon/get', reply: { code: '0' } })
  await button.tap()
  await expect.poll(toasts).toContain('兑换成功')
  // The aborted first request never reached the sandbox, so the one counted here is the second
  // tap's. Its response was lost, and the page had to recognise the success in another way.
  expect(await sandbox.requests(receiving)).toHaveLength(1)
})

test('a second tap after a lost response spends no points again, even if the member’s data have loaded in between', async ({
  page,
  sandbox,
}) => {
  const ownCouponsUrl = '**/mycoupon/coupon/list*'
  // Holds back the member's record from before the login, so that the first tap happens without it
  // and the second one with it.
  const letRecordCome = await holdRequests(page, 'member/info/get')
  await page.goto('/#/my-integral/exchange-detail?hermesId=3500018')
  await logInByPassword(page, '13900000000')
  const button = page.getByRole('button', { name: '200积分兑换' })
  await expect(button).toBeEnabled()
  const toasts = await recordToasts(page)
  await page.route(
    `**${receiving}`,
    async (route) => {
      // Lets the server carry out the purchase, but the page sees a failed request. With the
      // coupon list cut off as well, the page can't tell this from a request that never arrived.
      await route.fetch()
      await page.route(ownCouponsUrl, (route) => route.abort())
      await route.abort()
    },
    { times: 1 },
  )
  await button.tap()
  await expect.poll(toasts).toContain('网络不给力')
  // From here on the list can show the coupon that the first tap bought.
  await page.unroute(ownCouponsUrl)
  letRecordCome()
  // Waits until the member's data have really arrived, or the second tap could come too early to
  // prove anything.
  await expect.poll(() => page.evaluate(() => window.$utils.minCache.get('memberId'))).toBeTruthy()
  await button.tap()
  await expect.poll(toasts).toContain('兑换成功')
  // The second tap reports success without sending a purchase: the only request is that of the
  // first tap.
  expect(await sandbox.requests(receiving)).toHaveLength(1)
})

test('a coupon’s page takes missing data from the row that was tapped', async ({ page, sandbox }) => {
  const planResponseTwice = (path: string, data: object) =>
    sandbox.planResponse({ path, reply: { code: '0', data }, times: 2 })
  await sandbox.logIn(page, { mobile: '13800000000' })
  // The reply says 0 points, while the tapped row says 500. The button must take its price from
  // the row.
  await planResponseTwice('/hermes-web/frontapi/couponcenter/coupon/get', {
    hermesId: 3500008,
    title: '积分兑换券',
    spentPoints: 0,
  })
  await page.goto('/#/my-integral')
  await page.getByRole('button', { name: '500积分' }).first().tap()
  const exchange = page.getByRole('button', { name: '500积分兑换' })
  await expect(exchange).toBeEnabled()
  await page.goBack()
  // Waits until the coupon's page is gone. Otherwise the check after the next tap could be
  // satisfied by the old page's button.
  await expect(exchange).toHaveCount(0)
  await sandbox.planResponse({ path: '/hermes-web/frontapi/couponcenter/coupon/get', reply: { code: '0' } })
  await page.getByRole('button', { name: '500积分' }).first().tap()
  await expect(exchange).toBeEnabled()

  // This reply says nothing about giving the coupon away, so the button for it can appear only if
  // the page keeps what the row knew.
  await planResponseTwice('/hermes-web/frontapi/mycoupon/coupon/get', {
    id: 2,
    title: '全场满减券',
    subType: 4601,
    faceValue: 30,
  })
  await page.goto('/#/my-coupon')
  await page.locator('.coupon-list__card').filter({ hasText: '赠送' }).first().tap()
  await expect(page.locator('.coupon-head').getByRole('button', { name: '赠送' })).toBeVisible()
})

test('while a coupon is being received, only its own button shows this, and its points are spent once', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  // A second request would be answered with success as well, so nothing but the count at the end
  // would reveal it.
  await sandbox.planResponse({ path: receiving, reply: { code: '0', data: { isReceive: 1, canReceive: 1 } }, times: 2 })
  await page.goto('/#/coupon/center')
  const toasts = await recordToasts(page)
  const exchange = page.getByRole('button', { name: /\d+兑换/ }).first()
  const busy = page.locator('[aria-busy=true]')
  const respond = await holdRequests(page, receiving)
  await exchange.tap()
  // Matches a single element: if other buttons were busy too, the locator would be ambiguous and
  // the assertion would fail.
  await expect(busy).toHaveText(/\d+兑换/)
  // Falls into the time when the first request is still held, and must be ignored.
  await exchange.tap()
  respond()
  await expect.poll(toasts).toContain('兑换成功')
  await expect(busy).toHaveCount(0)
  expect(await sandbox.requests(receiving)).toHaveLength(1)
})
