/*
 * Follows an invitation from the poster to the commission: the inviter's list of goods promises an
 * amount, a friend reads the poster's code, registers and buys, and the inviter's income must show
 * that same amount for that order. The helpers run in this order and pass their results on, the
 * address to the registration, the order code to the income page. Distributors and makers share
 * the helpers and differ in pages and wording. The last part checks that a poster still loading
 * doesn't block the page beneath.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { readCodes } from '../code-reader'
import {
  expect,
  openPage,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  test,
  topPageName,
  type Sandbox,
} from '../shopper'
import { productByName } from '../../sandbox/world/goods/goods'
import { openCheckoutFromProduct } from '../cart/buying'

const name = '手工拉面'

/** Saves a poster, and returns the text of its QR code as another phone would read it. */
async function readPosterCode(page: Page, button: string) {
  await expect(page.getByRole('img', { name: '邀请海报' })).toBeVisible()
  // Listens before the tap, since the download could start before a later listener is there.
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: button }).tap()
  const codes = await readCodes(await readFile(await (await download).path()))
  expect(codes).toHaveLength(1)
  return codes[0]
}

/**
 * Opens the link as a friend who is new to the shop, closes the app, and registers only after opening it again. The
 * friend then has addresses. Returns the friend's masked mobile number.
 */
async function registerFriend(friend: Page, sandbox: Sandbox, address: string) {
  await friend.goto(address)
  const registers = pageNamed(friend, 'UserLogin').getByRole('button', { name: '新用户注册' })
  // Makes sure that the link has led to the login page before the app is closed. Leaving sooner
  // could lose the invitation before the app has noted it.
  await registers.waitFor()
  // Closes the app, and opens it again without the link.
  await friend.goto('about:blank')
  // This address doesn't name the inviter, so the app must have remembered the invitation from the
  // first visit.
  await friend.goto('/#/user/login')
  await registers.tap()
  const registration = pageNamed(friend, 'UserOtherRegistration')
  // Takes the last eight digits of the time in milliseconds, so that each run registers a new
  // number. If they are 00012345, the number ends in 2345 and the function returns 136****2345.
  // The digits repeat after 100 million milliseconds, about 28 hours.
  const mobile = `136${String(Date.now()).slice(-8)}`
  await registration.getByPlaceholder('请输入您的手机号').fill(mobile)
  await registration.getByRole('checkbox').tap()
  await registration.getByRole('button', { name: '立即注册' }).tap()
  await friend.getByLabel('6位验证码').fill(await sandbox.codeFor(mobile))
  // Registration is complete once no page whose name starts with User is open. Logging in before
  // that could interrupt it.
  await expect.poll(async () => (await namesOfOpenPages(friend)).some((page) => page.startsWith('User'))).toBe(false)
  await sandbox.logIn(friend, { mobile, hasAddresses: true })
  return `136****${mobile.slice(-4)}`
}

/**
 * Buys the product as the friend and has the sandbox complete the order. The friend needs an
 * address, which registerFriend provides. The friend's page is closed at the end, so it can't be
 * used after this call. Returns the order code, by which the inviter's pages are searched.
 */
async function buyAndReceive(friend: Page, sandbox: Sandbox) {
  await openCheckoutFromProduct(friend, productByName(name).id)
  await friend.getByRole('button', { name: '提交订单' }).tap()
  // The order code is read from the cashier page's query, so that page has to be on top first.
  await expect.poll(() => topPageName(friend)).toBe('OrderConfirmCashier')
  const orderCode = String((await topPageQuery(friend)).orderCode)
  await sandbox.press('orders', orderCode, '付款', '发货', '完成')
  await friend.close()
  return orderCode
}

/**
 * Searches the top page's list for the product and returns the promised commission as a number:
 * 预计可赚12.50元 gives 12.5. It waits until a single promise is left, because before the search takes
 * effect the list could show the amount of another product.
 */
const promisedCommissionIn = async (page: Page, placeholder: string) => {
  const list = page.locator('.page').last()
  await list.getByPlaceholder(placeholder).fill(name)
  await list.getByPlaceholder(placeholder).press('Enter')
  const promise = list.getByText(/预计可赚[\d.]+元/)
  await expect(promise).toHaveCount(1)
  return Number(/预计可赚([\d.]+)元/.exec(await promise.innerText())![1])
}

test.beforeEach(async ({ page, sandbox }) => {
  // Registering, buying and completing an order in two browsers takes far longer than a usual
  // test.
  test.setTimeout(180_000)
  await sandbox.logIn(page, { mobile: '13800000000' })
})

test('the purchase of a friend invited by a distributor’s poster earns the commission that the list of goods has shown', async ({
  page,
  friend,
  sandbox,
}) => {
  await page.goto('/#/my-distribution/goods')
  const promised = await promisedCommissionIn(page, '请输入你想搜索的商品名称')
  await page.goto('/#/my-distribution/invite')
  const address = await readPosterCode(page, '保存相册后分享给好友')
  // Opens the link with a name added, just to see the greeting. The registration below uses the
  // address as the poster gave it.
  await friend.goto(`${address}&shareName=小满`)
  await expect(pageNamed(friend, 'UserLogin')).toContainText('登录成为小满的亲友号')
  const mobile = await registerFriend(friend, sandbox, address)
  const orderCode = await buyAndReceive(friend, sandbox)

  await page.goto('/#/my-distribution/customer')
  const customers = pageNamed(page, 'MyDistributionCustomer')
  await expect(customers.getByText(mobile)).toBeVisible()
  await customers.getByRole('tab', { name: '分销员列表' }).tap()
  // Shows that the list of distributors has loaded. Only then does the friend's absence from it
  // mean something.
  await expect(customers.getByText('139****0012')).toBeVisible()
  await expect(customers.getByText(mobile)).toBeHidden()
  await page.goto('/#/my-distribution/income')
  // The number has lost its trailing zeros, so 12.5 is written as 12.50 again to match the page.
  // Other orders may have earned the same amount, which is why the detail page is checked for the
  // order code.
  await pageNamed(page, 'MyDistributionIncome')
    .getByText(`+¥${promised.toFixed(2)}`, { exact: true })
    .first()
    .tap()
  await expect(pageNamed(page, 'MyDistributionIncomeDetail').getByText(orderCode)).toBeVisible()
})

test('the purchase of a friend invited by a maker’s poster earns the commission that the maker’s home page has shown', async ({
  page,
  friend,
  sandbox,
}) => {
  await page.goto('/#/my-maker/home')
  const promised = await promisedCommissionIn(page, '请输入商品名称')
  await page.goto('/#/my-maker/poster?tab=1')
  const address = await readPosterCode(page, '下载')
  const mobile = await registerFriend(friend, sandbox, address)
  const orderCode = await buyAndReceive(friend, sandbox)

  await page.goto('/#/my-income/index')
  const income = pageNamed(page, 'MyIncome').locator('.cell').filter({ hasText: orderCode }).first()
  // Looks for part of the text, so a promise of 12.5 is also found in + 12.50.
  await expect(income).toContainText(`+ ${promised}`)
  await page.goto('/#/my-maker/buy')
  await expect(pageNamed(page, 'MyMakerBuy').getByText(orderCode)).toBeVisible()
  await page.goto('/#/my-maker/custom?tab=0')
  await expect(pageNamed(page, 'MyMakerCustom').getByText(mobile)).toBeVisible()
})

test('after a step back from an invitation poster that is still loading, the page beneath can be tapped', async ({
  page,
  sandbox,
}) => {
  await page.route(/\/invitation[^/]*\.svg/, () => {}) // the poster's picture never arrives
  await sandbox.logIn(page)
  await page.goto('/#/my-security')
  await page.getByText('关联账号').waitFor()
  await openPage(page, 'MyDistributionInvite')
  // The step back must happen while the poster is loading, so this state is awaited first.
  await expect(page.getByText('加载中')).toBeVisible()
  await page.goBack()
  // The tap succeeds only if nothing lies over the text, so a loading layer left behind would make
  // it fail.
  await page.getByText('关联账号').tap()
  await expect(pageNamed(page, 'MyBind')).toBeVisible()
})
