/*
 * Drives the app in a browser through the moments after a payment: sharing the order, help from
 * friends, group purchases, and payments whose outcome reaches the app late or from elsewhere. A
 * test that pays first creates an order with `placeOrder` or `placePurchase`, whose result carries
 * the `orderCode` that the cashier's URL needs. `payOrder` then walks from the cashier to the
 * result in one go, while tests that must interfere halfway open the cashier themselves and tap
 * the same buttons one by one. `sandbox` plays everyone else: it plans replies, lists received
 * requests and presses buttons on orders and groups.
 */
import type { Page } from '@playwright/test'
import { campaigns, productAndSkuById } from '../../sandbox/world'
import {
  getFromServer,
  drag,
  expect,
  loseRequest,
  recordToasts,
  openHome,
  topPageQuery,
  postToServer,
  test,
  topPageName,
} from '../shopper'
import { placeOrder, placePurchase } from '../order/place-order'

/**
 * Used as a key for `placeOrder`, with the quantity as its value: `{ [pan]: 2 }` orders two.
 */
const pan = '麦饭石不粘平底锅'
const openCashier = (page: Page, { orderCode }: { orderCode: string }) =>
  page.goto(`/#/order-confirm/cashier?orderCode=${orderCode}`)

/** Pays an order, after which the page with the result of the payment opens. */
async function payOrder(page: Page, order: { orderCode: string }, channel = '微信支付') {
  await openCashier(page, order)
  await page.getByRole('radio', { name: channel }).tap()
  // The name matches as a substring, so the amount after `¥` doesn't matter. The channel in it
  // must be the one tapped above.
  await page.getByRole('button', { name: `${channel} ¥` }).tap()
  await page.getByRole('button', { name: '支付成功' }).tap()
}

test('after a payment, the member can share the order and invite friends to help', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await payOrder(page, await placeOrder(page, { [pan]: 2 }), '支付宝')
  await expect(page.getByText('支付宝已优惠 ¥5.00')).toBeVisible()

  // Before the first share there is no last request, so this gives `undefined` and the polls below
  // keep waiting.
  const lastSharedType = async () =>
    (await sandbox.requests('/social-web/frontapi/common/share/code/add')).at(-1)?.body.type
  await page.getByRole('button', { name: '分享订单' }).tap()
  await page.getByRole('button', { name: '立即分享' }).tap()
  // Sharing an order and asking for help go to the same endpoint and differ in `type`: 70 here, 53
  // at the end of the test.
  await expect.poll(lastSharedType).toBe(70)
  await page.getByRole('button', { name: '取消' }).tap()
  await page.getByRole('button', { name: '关闭' }).tap()
  // The gestures below go by screen position, so the sheet must be gone before they start.
  await expect(page.getByRole('button', { name: '立即分享' })).toBeHidden()
  const help = page.getByRole('button', { name: '邀请好友助力' })
  const scrollToGift = () => help.evaluate((gift) => gift.scrollIntoView({ block: 'center' })) // in the middle of the screen, no bar covers the gift
  await scrollToGift()
  const { x, y } = (await help.boundingBox())!
  // The finger starts on the gift and moves up by 100 pixels. This must scroll the page and not
  // count as a tap on the gift.
  await drag(page, [x + 20, y + 50], [x + 20, y - 50])
  // With `y` at 400, the finger goes from 450 to 350, and the gift must end up above 380. The
  // margin leaves room for a scroll that is shorter than the drag.
  await expect.poll(async () => (await help.boundingBox())!.y, 'the page scrolls').toBeLessThan(y - 20)
  await expect(page.getByRole('button', { name: '寻求助力' })).toBeHidden()
  // The drag has moved the gift away from the middle, so it is centred again before the tap.
  await scrollToGift()
  await help.tap({ force: true }) // without `force`, Playwright would wait until the gift stops swinging
  await page.getByRole('button', { name: '寻求助力' }).tap()
  await expect.poll(lastSharedType).toBe(53)
})

test('a friend who helps with a shared order too late sees that it failed, even if the first request gets lost', async ({
  page,
  friend,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await payOrder(page, await placeOrder(page, { [pan]: 1 }))
  // Starts listening before the tap, because a response that arrives earlier would be missed. The
  // link for the friend is read from it.
  const response = page.waitForResponse(/share\/code\/add/)
  const help = page.getByRole('button', { name: '邀请好友助力' })
  await help.evaluate((gift) => gift.scrollIntoView({ block: 'center' }))
  await help.tap({ force: true })
  await page.getByRole('button', { name: '寻求助力' }).tap()
  const { shareHref } = (await (await response).json()).data

  await sandbox.logIn(friend)
  await friend.goto(shareHref)
  const button = friend.getByRole('button', { name: '点击助力' })
  // The friend's page has to load while help is still possible. The others help after that, which
  // makes the friend too late.
  await expect(button).toBeVisible()
  const { orderCode } = await topPageQuery(friend)
  // Set on the friend's page, since the helps in the loop below are posted from `page` and have to
  // arrive.
  await loseRequest(friend, 'orderhelping/record/add')
  for (let other = 0; other < 3; other++) {
    // Logs in anew for each of the three helps, so that they don't come from the member who placed
    // the order.
    await sandbox.logIn(page)
    await postToServer(page, '/hermes-web/frontapi/orderhelping/record/add', { orderCode })
  }
  await button.tap()
  await expect(friend.getByText('助力失败')).toBeVisible()
})

test('helping with a shared order succeeds even if the service confirms it without data', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const path = '/hermes-web/frontapi/orderhelping'
  // Both replies are planned, so no order has to exist, and the `orderCode=7` in the URL is
  // arbitrary.
  await sandbox.planResponse({ path: `${path}/share/get`, times: 9, reply: { code: '0', data: { nickname: '小满' } } })
  await sandbox.planResponse({ path: `${path}/record/add`, reply: { code: '0' } })
  await page.goto('/#/my-order/help?type=53&orderCode=7')
  await page.getByRole('button', { name: '点击助力' }).tap()
  await expect(page.getByText('助力成功')).toBeVisible()
})

test('paying for a group purchase opens the page of the group', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { id: mainHermesId, productId } = campaigns.find(({ type }) => type === 2100)!
  // A purchase names a SKU, not a product, so the campaign's product is resolved to its first SKU.
  const mpId = productAndSkuById(productId)!.product.skus[0].id
  await payOrder(page, await placePurchase(page, { businessType: 20, mpList: [{ mpId, num: 1, mainHermesId }] }))
  await expect.poll(() => topPageName(page)).toBe('HermesCollageDetail')
})

test('if a group fills up during the payment, the member is told so and gets a new group', async ({
  page,
  sandbox,
}) => {
  await openHome(page)
  const { id: mainHermesId, productId, groupSize } = campaigns.find(({ type }) => type === 2100)!
  const mpId = productAndSkuById(productId)!.product.skus[0].id
  const purchase = { businessType: 20, mpList: [{ mpId, num: 1, mainHermesId }] }
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode: founded } = await placePurchase(page, purchase)
  // Pays the founder's order from outside the app, so that there is a group to join.
  await sandbox.press('orders', founded, '付款')
  // This request goes out with the founder's login, so it has to come before the next `logIn`.
  const [{ code: groupBuyCode }] = await getFromServer(page, '/hermes-web/frontapi/collage/info/get', {
    orderCode: founded,
  })

  await sandbox.logIn(page, { hasAddresses: true })
  await openCashier(page, await placePurchase(page, { ...purchase, groupBuyCode }))
  // The app also offers the shopper to become a maker. This offer must not replace the message about the group.
  const offer = '/agent-web/api/agentApi/getPersonalApplyInfo'
  await sandbox.planResponse({ path: offer, reply: { code: '0', data: { makerCanApply: true } }, times: 9 })
  await page.getByRole('button', { name: '微信支付 ¥' }).tap()
  // The group fills up after the payment has begun and before it is confirmed. The founder already
  // counts as one, so a group of 3 needs two presses.
  for (let friend = 1; friend < groupSize!; friend++) await sandbox.press('groups', groupBuyCode, '好友参团')
  await page.getByRole('button', { name: '支付成功' }).tap()
  // Waits until the app has asked about the offer. Otherwise the check of the message could pass
  // before the offer had a chance to replace it.
  await expect.poll(() => sandbox.requests(offer)).not.toHaveLength(0)
  await expect(page.getByText('您选的团已不能加入')).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).tap()
  // The new group holds this member alone, so a group of 3 still lacks 2.
  await expect(page.getByRole('dialog').getByText(`还差 ${groupSize! - 1} 人拼团成功`)).toBeVisible()
})

test('paying an order that another phone has just paid shows it as paid', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const order = await placeOrder(page, { [pan]: 1 })
  await openCashier(page, order)
  const toasts = await recordToasts(page)
  await page.getByRole('button', { name: '微信支付 ¥' }).tap()
  await sandbox.press('orders', order.orderCode, '付款')
  await page.getByRole('button', { name: '支付成功' }).tap()
  // Waits for the result first, because the check for the absent toast would prove nothing while
  // the page is still loading.
  await expect(page.getByText('实付金额')).toBeVisible()
  expect(await toasts()).not.toContain('请重新支付')
})

test('a busy moment of the services neither closes the cashier nor calls a paid order unpaid', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openCashier(page, await placeOrder(page, { [pan]: 1 }))
  const pay = page.getByRole('button', { name: '微信支付 ¥' })
  // The cashier must have loaded before the busy replies are planned, or its first load would use
  // them up.
  await expect(pay).toBeVisible()

  const sentGatewayRequests = () => sandbox.requests('/frontier-trade-web/frontapi/cashier/gateway/get')
  const busy = { code: '999', message: '系统繁忙' }
  await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/cashier/gateway/get', reply: busy, times: 2 })
  const toasts = await recordToasts(page)
  const before = (await sentGatewayRequests()).length
  // Two busy replies and one normal one: if 1 request was sent before, the count has to reach 4.
  // The cashier must therefore keep asking after a failure.
  await expect.poll(async () => (await sentGatewayRequests()).length, { timeout: 30_000 }).toBe(before + 3)
  // Two requests fail, but one toast is allowed. Without any toast, `match` returns null and the
  // check fails too.
  expect((await toasts()).match(/系统繁忙/g), 'told once').toHaveLength(1)

  // Changes the order's state to unpaid, as in the responses of an order service that learns of the payment later.
  await page.route('**/myorder/detail/get?*', async (route) => {
    const response = await (await route.fetch()).json()
    // The response holds the state twice, in the order and in its header, and both have to say the
    // same.
    Object.assign(response.data, { orderStatus: 1010 })
    Object.assign(response.data.headerVO, { orderStatus: 1010 })
    await route.fulfill({ json: response })
  })
  await pay.tap()
  await page.getByRole('button', { name: '支付成功' }).tap()
  await expect(page.getByText('实付金额')).toBeVisible()
  await expect(page.getByText('支付失败')).toHaveCount(0)
})

test('blocks that load late don’t move the buttons of the payment result', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  // The two delays differ, so the blocks arrive one after the other, and each could push the
  // buttons down.
  await sandbox.planResponse({ path: '/api/frontapi/cms/page/release/get', delay: 1500, times: 9 })
  await sandbox.planResponse({ path: '/hermes-web/frontapi/lottery/get', delay: 2500 })
  await payOrder(page, await placeOrder(page, { [pan]: 1 }))

  const share = page.getByRole('button', { name: '分享订单' })
  await expect(share).toBeVisible()
  // Rounded, so that fractions of a pixel don't count as a move.
  const shareButtonTop = async () => Math.round((await share.boundingBox())!.y)
  const before = await shareButtonTop()
  await expect(page.getByText('恭喜你获得抽奖机会')).toBeVisible()
  // Gives the layout time to shift after the last block has appeared. An immediate check could
  // miss the move.
  await page.waitForTimeout(500)
  expect(await shareButtonTop()).toBe(before)
})
