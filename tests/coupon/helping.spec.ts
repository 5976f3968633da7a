/*
 * Plays the sharing of a freight coupon from both sides: the member's page hands out the link, and
 * a second page opens it as one friend after another. Replies planned in the sandbox then supply
 * what the story doesn't reach by itself, a failed attempt and an activity that has ended. The
 * order counts, because the coupon earned in the first part must still be there after the failed
 * attempt.
 */
import { expect, test } from '../shopper'

test('two friends’ help unlocks a coupon, and nobody can be invited after a failed attempt', async ({
  page,
  friend,
  sandbox,
}) => {
  test.slow() // the story takes longer, since several friends log in
  await sandbox.logIn(page)
  await page.goto('/#/coupon/help')
  const card = page.locator('.coupon-card').filter({ hasText: '助力运费券' })
  await card.getByRole('button', { name: '分享领券' }).tap()
  await expect(page.getByText('待邀请')).toHaveCount(2)
  // Starts waiting before the tap, or a fast response would be missed.
  const response = page.waitForResponse('**/common/share/code/add')
  await page.getByRole('button', { name: '立即邀请好友' }).tap()
  const { shareHref } = (await (await response).json()).data

  // Two places are open, so the first two friends succeed and the third comes too late.
  for (const outcome of ['助力成功', '助力成功', '来晚了，好友已经助力成功']) {
    await sandbox.logIn(friend) // logs another friend in each time
    await friend.goto(`/#/coupon/help-success${new URL(shareHref).search}`)
    await expect(friend.locator('.help-success').getByText(outcome).last()).toBeVisible()
    await friend.getByRole('button', { name: '我也要抢' }).last().tap()
  }

  await page.goto('/#/coupon/help-list')
  await expect(page.getByText('助力成功')).toBeVisible()
  const failed = { id: 1, hermesId: 3500009, title: '助力运费券', status: 3 }
  await sandbox.planResponse({
    path: '/hermes-web/frontapi/couponhelp/record/list',
    reply: { code: '0', data: [failed] },
  })
  // With 2 helpers the page shows two empty places again, but a failed attempt must not offer the
  // button that fills them.
  await sandbox.planResponse({
    path: '/hermes-web/frontapi/couponhelp/info/get',
    reply: { code: '0', data: { helpers: 2 } },
  })
  await page.reload()
  await page.getByText('助力失败').tap()
  await expect(page.getByText('待邀请')).toHaveCount(2)
  await expect(page.getByRole('button', { name: '立即邀请好友' })).toHaveCount(0)
  await page.goto('/#/my-coupon')
  await expect(page.getByRole('tab', { name: '运费券(1)' })).toBeVisible()
  await expect(page.locator('.coupon-list__card').filter({ hasText: '助力运费券' })).toBeVisible()
})

test('an expired link for helping with a coupon says so, and sends no help', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await sandbox.planResponse({ path: '/social-web/frontapi/common/share/param/get', reply: { code: '0', data: null } })
  await page.goto('/#/coupon/help-success?shareCode=GONE')
  await expect(page.getByText('该活动不存在或已结束')).toBeVisible()
  // Checked after the message has appeared, when the page has already dealt with the null data.
  expect(await sandbox.requests('/common/share/receive')).toEqual([])
})
