/*
 * Plays both sides of giving a coupon away: a member receives one and shares it, and a friend
 * opens the link and receives it with a mobile number and an SMS code. The helpers form these
 * steps in that order, and the query returned by `giveByLink` is what connects the giver's browser
 * page with the friend's. The last test needs no giver: it plans the server's answers itself, to
 * show what happens when requests get lost.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, recordToasts, pageNamed, namesOfOpenPages, test } from '../shopper'

// Called outside a test, this triples the time limit of every test in the file.
test.slow() // the stories take longer, since two shoppers use the app on one machine

/**
 * Checks that the stamp "已领取" doesn't cover the coupon's button. Both are measured at the same moment, since the page
 * may still be sliding in.
 */
async function expectUncoveredButton(card: Locator, name: string) {
  // `evaluate` accepts element handles as arguments but no locators, so the button is turned into
  // a handle first.
  const button = await card.getByRole('button', { name }).last().elementHandle()
  const isUncovered = await card.getByRole('img', { name: '已领取' }).evaluate((stamp, button) => {
    const [one, other] = [stamp, button!].map((part) => part.getBoundingClientRect())
    // Two boxes don't overlap if one lies wholly beside, above or below the other. Touching edges
    // count as uncovered: a stamp that ends at 300 leaves a button that starts at 300 free, but
    // covers one that starts at 299 on the same height.
    return one.left >= other.right || other.left >= one.right || one.top >= other.bottom || other.top >= one.bottom
  }, button)
  expect(isUncovered).toBe(true)
}

/** Receives a coupon that the member can give to a friend. */
async function receiveGivableCoupon(page: Page) {
  await page.goto('/#/coupon/center')
  const card = page.locator('.coupon-card').filter({ hasText: '全场满减券' })
  await card.getByRole('button', { name: '立即领取' }).tap()
  await expect(card.getByText('立即使用')).toBeVisible()
  await expectUncoveredButton(card, '立即使用')
}

/** Gives the first coupon by a link, and returns the query of this link. */
async function giveByLink(page: Page) {
  const dialog = page.getByRole('dialog', { name: '赠送优惠券' })
  // The request for the share code follows the tap at once, so the wait for its response has to
  // start first.
  const response = page.waitForResponse('**/common/share/code/add')
  await page.getByRole('button', { name: '赠送' }).first().tap()
  const { shareHref } = (await (await response).json()).data
  // Copying the link also notifies the server. Returning before that response would let callers
  // look at the coupon's state too early.
  const awaitedResponse = page.waitForResponse('**/common/share/notify/add')
  await dialog.getByRole('button', { name: '复制链接' }).tap()
  await awaitedResponse
  return new URL(shareHref).search
}

async function openGift(friend: Page, search: string) {
  await friend.goto(`/#/my-coupon/receive${search}`)
  await expect(friend.getByText('全场满减券')).toBeVisible()
}

/**
 * `codeFor` is asked after the code was requested in the app, since there is none for this number
 * before. The tests pass the function detached from `sandbox`, so it can't rely on `this`.
 */
async function receiveByMobile(friend: Page, mobile: string, codeFor: (to: string) => Promise<string>) {
  await friend.getByPlaceholder('请输入手机号').fill(mobile)
  await friend.getByRole('button', { name: '获取验证码' }).tap()
  await friend.getByPlaceholder('请输入验证码').fill(await codeFor(mobile))
  await friend.getByRole('button', { name: '点击领取' }).tap()
}
/**
 * Eleven digits that change with every millisecond and repeat after 100,000 seconds, a little over
 * a day.
 */
const newMobileNumber = () => `188${String(Date.now()).slice(-8)}`

test('a friend receives a coupon by a link and a mobile number, and the giver no longer has it', async ({
  page,
  friend,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await receiveGivableCoupon(page)
  await page.goto('/#/my-coupon')
  await expect(page.getByRole('tab', { name: '全部(1)' })).toBeVisible()
  await expectUncoveredButton(pageNamed(page, 'MyCoupon').locator('.coupon-card'), '赠送')
  const search = await giveByLink(page)
  await expect(page.getByRole('tab', { name: '全部(0)' })).toBeVisible()

  await openGift(friend, search)
  await friend.getByRole('button', { name: '点击领取' }).tap()
  // `getByText` ignores placeholders, so this finds the message about the missing number and not
  // the empty field.
  await expect(friend.getByText('请输入手机号')).toBeVisible()
  await receiveByMobile(friend, newMobileNumber(), sandbox.codeFor)
  await expect(friend.getByText('领取成功')).toBeVisible()
  await expect(friend.getByRole('img', { name: '已领取' })).toBeVisible()

  await page.getByRole('button', { name: '优惠券使用记录' }).tap()
  await expect(page.getByRole('tab', { name: '已使用(1)' })).toBeVisible()
  await expect(page.getByText('已赠送')).toBeVisible()
  // Once the friend has the coupon, the giver can't take it back any more.
  await expect(page.getByRole('button', { name: '撤销' })).toHaveCount(0)
})

test('a coupon that was given away can be taken back, and the link then says that the gift has ended', async ({
  page,
  friend,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await receiveGivableCoupon(page)
  await page.goto('/#/my-coupon')
  const search = await giveByLink(page)
  await page.getByRole('button', { name: '优惠券使用记录' }).tap()
  await expect(page.getByText('赠送中')).toBeVisible()
  await page.getByRole('button', { name: '撤销' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(page.getByRole('tab', { name: '已使用(0)' })).toBeVisible()
  await page.goBack()
  // The coupon has moved from the record back to the usable ones, so the count is 1 again.
  await expect(page.getByRole('tab', { name: '全部(1)' })).toBeVisible()

  await openGift(friend, search)
  // `search` was read before the coupon was taken back. The old link still opens the gift, and the
  // friend learns at the last step that it has ended.
  await receiveByMobile(friend, newMobileNumber(), sandbox.codeFor)
  await expect(friend.getByRole('heading', { name: '领取失败' })).toBeVisible()
  await expect(friend.getByText('赠送已结束').first()).toBeVisible()
  await friend.getByRole('button', { name: '去领券' }).tap()
  await expect(friend.getByText('是否打开App？')).toBeVisible()
  await friend.getByRole('button', { name: '取消' }).tap()
  await expect.poll(() => namesOfOpenPages(friend)).toContain('CouponCenter')
})

test('receiving a coupon again after lost requests needs no other SMS code', async ({ page, sandbox }) => {
  const face = {
    title: '全场满减券',
    couponType: 0,
    scope: 1,
    subType: 4601,
    faceValue: 30,
    useLimit: 199,
    hermesId: 1,
  }
  // The coupon's data travels as a JSON string inside the JSON response, hence the separate
  // `stringify`.
  const shared = { bizType: 54, shareCode: 'c1', bizValue: JSON.stringify(face) }
  const [proving, receiving] = ['/membra-web/frontapi/captchas/user/get', '/social-web/frontapi/common/share/receive']
  await sandbox.planResponse({
    path: '/social-web/frontapi/common/share/param/get',
    reply: { code: '0', data: shared },
    times: 2,
  })
  await sandbox.planResponse({ path: proving, reply: { code: '0', data: { id: 'proof' } } })
  // Four failures are planned, so that requests which the app repeats by itself after the tap fail
  // too.
  await sandbox.planResponse({ path: receiving, fails: true, times: 4 })
  await page.goto('/#/my-coupon/receive?shareCode=c1')
  await page.getByPlaceholder('请输入手机号').fill('13700000000')
  await page.getByPlaceholder('请输入验证码').fill('123456')
  const toasts = await recordToasts(page)
  await page.getByRole('button', { name: '点击领取' }).tap()
  await expect.poll(toasts).toContain('网络不给力')
  // After lost requests the outcome is unknown, so no result page may open, and the form stays
  // ready for another tap.
  expect(await namesOfOpenPages(page)).not.toContain('MyCouponResult')

  // An expired coupon is a definite answer from the server, unlike a lost request, so this time
  // the result page has to show it.
  await sandbox.planResponse({ path: receiving, reply: { code: '253505', message: '优惠券已过期' } })
  await page.getByRole('button', { name: '点击领取' }).tap()
  await expect(page.getByRole('heading', { name: '领取失败' })).toBeVisible()
  await expect(page.getByRole('img', { name: '已过期' })).toBeVisible()
  // Two taps, but one check of the SMS code: the proof from the first tap has to be kept and used
  // again for the second.
  expect(await sandbox.requests(proving)).toHaveLength(1)
})
