/*
 * Tests how shoppers find, receive and use coupons, from the offers on a product page to the
 * prices in cart and checkout. Most stories open the sheet with `openOffers`, tap a coupon, and
 * then look at toasts, prices or the sandbox's list of requests. Stories about timing hold back
 * the response to `receiving`, so that the app has to go on before the coupon has arrived. Toasts
 * are recorded from a chosen moment on, since they may vanish before a check can see them.
 */
import type { Page } from '@playwright/test'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { productByName } from '../../sandbox/world'
import {
  failedResponse,
  expect,
  holdRequests,
  recordToasts,
  openHome,
  openPage,
  openTab,
  pageNamed,
  namesOfOpenPages,
  stopClock,
  topPageQuery,
  test,
} from '../shopper'

const receiving = '/hermes-web/frontapi/common/user/coupon/receive'

/** Records all toasts from now on. Returns a function that returns a list of their texts. */
async function recordToastList(page: Page) {
  // The recorder gives one text with commas between the toasts. Splitting ` a,, b` yields `['a',
  // 'b']`, as `flatMap` drops the empty pieces. A toast that itself contains a comma would count
  // as two.
  const toasts = await recordToasts(page)
  return async () => (await toasts()).split(',').flatMap((text) => text.trim() || [])
}

/**
 * The returned locators search the page anew at each use. They therefore still fit after a coupon
 * has been received and appears in the other section.
 */
async function openOffers(page: Page) {
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.plain}`)
  await page.getByRole('button', { name: '优惠' }).tap()
  const offers = page.getByRole('dialog', { name: '优惠明细' })
  const couponsOf = (title: string) => offers.locator('section').filter({ hasText: title }).locator('.coupon-card')
  return { offers, onOffer: couponsOf('可领优惠券'), held: couponsOf('已领优惠券') }
}

test('a coupon can be received on a product’s page, and leads to the goods for which it is valid', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const { onOffer, held } = await openOffers(page)
  const toasts = await recordToastList(page)
  await onOffer.filter({ hasText: '新人见面礼' }).getByRole('button', { name: '立即领取' }).tap()
  const mine = held.filter({ hasText: '新人见面礼' })
  await expect(mine).toBeVisible()
  // The exact list also rules out a second toast for the same tap.
  expect(await toasts()).toEqual(['领取成功'])
  await expect(onOffer.filter({ hasText: '新人见面礼' }).getByRole('button', { name: '立即使用' })).toBeVisible()

  await mine.getByRole('button', { name: '可用商品' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('Hermes')
  expect(await topPageQuery(page)).toMatchObject({ hermesId: '3500001', subType: '4601' })
})

test('the sheet with a product’s offers shows the service’s message if the coupons fail to load', async ({
  page,
  sandbox,
}) => {
  const path = '/hermes-web/frontapi/productdetail/coupon/get'
  await sandbox.planResponse({ path, reply: { code: '1', message: '优惠券服务繁忙' } })
  await openHome(page)
  // Recording begins on the home page, because the message may already appear while the product's
  // offers load.
  const toasts = await recordToastList(page)
  const { offers } = await openOffers(page)
  await expect(offers).toBeVisible()
  await expect.poll(toasts).toEqual(['优惠券服务繁忙'])
})

test('a guest has to log in to receive a coupon, and a step back leads to the product again', async ({
  page,
  sandbox,
}) => {
  const { onOffer } = await openOffers(page)
  await onOffer.getByRole('button', { name: '立即领取' }).first().tap()
  await expect(pageNamed(page, 'UserLogin')).toBeVisible()
  await page.goBack()
  await expect(onOffer.first()).toBeVisible()
  // The login page must be gone from the stack, and the product page must not have been opened
  // twice.
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail'])
  expect(await sandbox.requests(receiving)).toEqual([])
})

test('receiving a coupon lowers the price everywhere on the product page at once', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  // The route below reads this variable at each request, so a new value takes effect with the next
  // response. The coupon follows from it: 100 - 80 = 20 at first, then 35, and 40 at the end.
  let finalPrice = 80
  await page.route(/\/productdetail\/mp\/hermes(belt|detail)\/get/, (route) =>
    route.fulfill({ json: { code: '0', data: { productSalePrice: 100, coupon: 100 - finalPrice, finalPrice } } }),
  )
  const { offers, onOffer } = await openOffers(page)
  // The button with the offers lies behind the open sheet, where a search by role may treat it as
  // hidden. `includeHidden` finds it all the same.
  const priceTexts = [
    page.locator('.band'),
    page.getByRole('button', { name: '优惠', includeHidden: true }),
    offers.locator('.best-price'),
  ]
  for (const priceText of priceTexts) await expect(priceText).toContainText('80')
  finalPrice = 65
  await onOffer.filter({ hasText: '新人见面礼' }).getByRole('button', { name: '立即领取' }).tap()
  for (const priceText of priceTexts) await expect(priceText).toContainText('65')

  // The new price is also shown if the details of its calculation are refused.
  finalPrice = 60
  // Playwright asks the route that was added last first. The details are now refused, while the
  // belt still comes from the earlier route with the price 60.
  await page.route('**/hermesdetail/get*', (route) => route.fulfill({ json: failedResponse }))
  // The step back closes the sheet, and the tap opens it again, which requests the offers with the
  // new price.
  await page.goBack()
  await priceTexts[1].tap()
  for (const priceText of priceTexts.slice(0, 2)) await expect(priceText).toContainText('60')
  // The sheet's own price depends on the refused details, so it is left out rather than shown with
  // an old amount.
  await expect(priceTexts[2]).toBeHidden()
})

test('cart and checkout have the price promised on the product page, since its free coupons are received automatically', async ({
  page,
  sandbox,
}) => {
  await openHome(page)
  await sandbox.logIn(page, { hasAddresses: true })
  const detail = pageNamed(page, 'ProductDetail')
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  // Opens a product, notes the price that it promises, and presses the given button on the page
  // and again in the sheet. The coupon's response is held until the sheet has closed, so cart or
  // checkout must cope with a coupon that is still on its way.
  async function pressAndReturnPrice(name: string, button: string) {
    await openPage(page, 'ProductDetail', { mpId: productByName(name).id })
    const row = detail.getByRole('button', { name: '优惠' })
    // This button shows that the offers have loaded. A price read earlier might not include the
    // coupon.
    await expect(detail.getByRole('button', { name: '领券' })).toBeVisible()
    // Keeps digits and the decimal point, so `¥519.00` becomes `519.00`.
    const promisedPrice = (await row.locator('b').last().innerText()).replace(/[^\d.]/g, '')
    await detail.locator('.goods-action').getByRole('button', { name: button }).tap()
    const respond = await holdRequests(page, receiving)
    await sheet.getByRole('button', { name: button }).tap()
    await expect(sheet).toBeHidden()
    respond()
    return promisedPrice
  }

  const price = await pressAndReturnPrice('主动降噪耳机', '加入购物车')
  await openTab(page, 'Cart')
  await expect(page.locator('.cart-line')).toContainText(`预估到手价 ¥${price}`)

  const sum = await pressAndReturnPrice('麦饭石不粘平底锅', '立即购买')
  await expect(pageNamed(page, 'OrderConfirm').locator('[aria-live]')).toContainText(`¥${sum}`)
})

test('the cart’s checkout has a product’s promised price, even if its coupon arrives late and another product was added since', async ({
  page,
  sandbox,
}) => {
  await openHome(page)
  await sandbox.logIn(page, { hasAddresses: true })
  // Held across both products, so the first product's coupon is still pending when the second one
  // enters the cart.
  const respond = await holdRequests(page, receiving)
  const { stepUntilSeen, tapWhenSeen } = await stopClock(page) // since the checkout waits only 5 seconds for the coupon
  for (const name of ['主动降噪耳机', '手工拉面']) {
    await openPage(page, 'ProductDetail', { mpId: productByName(name).id })
    const bottomBar = pageNamed(page, 'ProductDetail').locator('.goods-action')
    await tapWhenSeen(bottomBar.getByRole('button', { name: '加入购物车' }))
    // Waiting for each addition ensures that both products are in the cart before the checkout
    // opens.
    const response = page.waitForResponse('**/cart/add/update')
    await tapWhenSeen(page.getByRole('dialog').getByRole('button', { name: '加入购物车' }))
    await response
  }
  await openTab(page, 'Cart')
  await tapWhenSeen(page.getByRole('button', { name: '去结算' }))
  const checkout = pageNamed(page, 'OrderConfirm')
  const sum = checkout.locator('[aria-live]')
  await stepUntilSeen(checkout)
  // One second of the page's clock stays well below the limit of 5, so the checkout must still be
  // waiting. The pause after it is in real time, because requests don't follow the page's clock.
  await page.clock.runFor(1000)
  await page.waitForTimeout(500) // time enough to request the checkout too early
  respond()
  await stepUntilSeen(sum.getByText('¥'))
  await expect(sum).toContainText('¥549.80') // 519 with the coupon, and 30.80
})

test('a coupon with a random amount shows the amount, which no toast covers', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const { onOffer } = await openOffers(page)
  const toasts = await recordToastList(page)
  await onOffer.filter({ hasText: '手气红包' }).getByRole('button', { name: '立即领取' }).tap()
  // The popup has to be there before the toasts are read. An empty list would otherwise prove
  // nothing.
  await expect(page.getByText('该优惠券已放入卡包')).toBeVisible()
  expect(await toasts()).toEqual([]) // no toast may cover the amount
})

test('the coupon in the popup of a red packet grows with enlarged letters', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const { onOffer } = await openOffers(page)
  // Set before the popup opens, so that its layout is made with the enlarged letters from the
  // start.
  await page.evaluate(() => document.documentElement.style.setProperty('-webkit-text-size-adjust', '200%'))
  await onOffer.filter({ hasText: '手气红包' }).getByRole('button', { name: '立即领取' }).tap()
  const coupon = page.getByRole('dialog', { name: '优惠券' }).locator('.coupon-layer__coupon')
  // The text has to be in place before measuring, as an empty box never overflows.
  await expect(coupon).toContainText('平台券')
  // Content that doesn't fit makes the scroll size larger than the visible size. A text 120 pixels
  // high in a box of 100 would give 20 here, and 0 means that nothing is cut off.
  const cutOff = await coupon.evaluate((box) => [
    box.scrollWidth - box.clientWidth,
    box.scrollHeight - box.clientHeight,
  ])
  expect(cutOff).toEqual([0, 0])
})

test('a double tap exchanges points for a coupon once, and a message says when there are too few', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const { onOffer } = await openOffers(page)
  const toasts = await recordToastList(page)
  const exchange = onOffer.filter({ hasText: '积分兑换券' }).getByRole('button', { name: '兑换' })
  await sandbox.planResponse({ path: receiving, reply: { code: '0', data: { isReceive: 0, canReceive: 1 } } })
  await exchange.dblclick()
  await expect.poll(toasts).toEqual(['兑换成功'])
  // The two taps of the double tap must lead to a single request, or the shopper would pay points
  // twice.
  expect(await sandbox.requests(receiving)).toHaveLength(1)

  // Tap and check are repeated together until the message has appeared. The list still holds the
  // earlier success, hence `toContain`.
  await expect(async () => {
    await exchange.tap()
    expect(await toasts()).toContain('积分不足 无法兑换')
  }).toPass()
})
